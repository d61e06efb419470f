/*
 * Draws the clinic's income and expenses for the current month as a graph with a legend of sums.
 * The outer component waits for the first sync; only then does the inner one find the month,
 * settle on a currency and load the days in it. The same days feed both the graph and the legend,
 * so their figures agree. Amounts are kept to one currency at a time.
 */
import { View } from 'react-native';
import { FirstSyncState } from '#/components/lists/FirstSyncState';
import { StyledCurrency } from '#/components/money/StyledCurrency';
import { Panel } from '#/components/panels/Panel';
import { Text } from '#/components/Text';
import { useMeasured } from '#/components/useMeasured';
import { useIsMobile } from '#/components/viewport';
import { useSystemStatus } from '#/library/data/liveQueries';
import { useLocale } from '#/library/locale/LocaleProvider';
import { FINANCIAL_SERIES, FinancialGraph } from '#/records/money/graph/FinancialGraph';
import { DisplayCurrencyMenu } from '#/records/money/rates/convertedTotals/DisplayCurrencyMenu';
import { noonOf } from '#/utils/plainDates';
import { PanelTitle } from '../PanelTitle';
import { type MoneyDay, useMoneyByDay } from './useMoneyByDay';
import { useMoneyByDayCurrency } from './useMoneyByDayCurrency';
import { useThisMonth } from './useThisMonth';

/**
 * Used for the graph and for the box around it, which keeps its height while there is nothing to
 * draw, so the page does not jump when the money arrives.
 */
const HEIGHT = 224;
const DAYS_OF_WEEK = 7;

/**
 * Gives 0 for an empty list of days.
 */
const sumOf = (days: readonly MoneyDay[], key: 'income' | 'expenses') => days.reduce((sum, day) => sum + day[key], 0);

function Key({ days, currency }: { days: readonly MoneyDay[]; currency: string }) {
  // The doctors' profit is skipped because the days carry no such amount; the check also narrows
  // `key` to the two that `sumOf` accepts. The last entry explains the paler dots of expected
  // money and has no sum, so the sums shown cover only what was really paid.
  return (
    <View className="shrink flex-row flex-wrap items-center gap-x-4 gap-y-1">
      {FINANCIAL_SERIES.map(
        ({ key, name, dotClassName }) =>
          key !== 'doctorProfit' && (
            <View key={key} className="flex-row items-center gap-2">
              <View className={`size-2 rounded-full ${dotClassName}`} />
              <Text className="text-sm text-typography-600">{name}</Text>
              <StyledCurrency amount={sumOf(days, key)} currency={currency} size="sm" bold />
            </View>
          ),
      )}
      <View className="flex-row items-center gap-2">
        <View className="flex-row gap-0.5">
          <View className="size-2 rounded-full bg-chart-1/35" />
          <View className="size-2 rounded-full bg-chart-2/35" />
        </View>
        <Text className="text-sm text-typography-600">متوقّع</Text>
      </View>
    </View>
  );
}

function Graph({ days, currency, today }: { days: readonly MoneyDay[]; currency: string; today: number }) {
  const { numberFormatter } = useLocale();
  // The width is unknown until the view has been laid out, and the graph is drawn only from then
  // on.
  const { width, measured } = useMeasured('width');
  // Looks at expected amounts too, so a month with nothing but promises is not called empty. A
  // negative amount also counts as something: a day whose only entry is -7 in expenses keeps the
  // message away.
  const isEmpty = days.every((day) => !(day.income || day.expenses || day.expectedIncome || day.expectedExpenses));
  // The days are labelled with formatted numbers, so `now` has to pass through the same formatter;
  // a raw 14 might not match the label of its day. The message for an empty month lies over the
  // graph, which is still drawn with its axis of days.
  return (
    <View className="flex-1" {...measured}>
      {width !== undefined && (
        <FinancialGraph
          data={days.map(({ date, ...amounts }) => ({ x: numberFormatter.format(date.day), ...amounts }))}
          width={width}
          height={HEIGHT}
          currency={currency}
          now={numberFormatter.format(today)}
          namedEvery={DAYS_OF_WEEK}
        />
      )}
      {isEmpty && (
        <View className="absolute inset-0 items-center justify-center pb-8">
          <Text className="text-center text-sm text-typography-500">لا مبالغ بهذه العملة في هذا الشهر</Text>
        </View>
      )}
    </View>
  );
}

const TITLE = 'المقبوض والمدفوع';

function MoneyOfThisMonth() {
  const { monthShortFormatter } = useLocale();
  const isMobile = useIsMobile();
  // Splits off today's date, which only the title and the graph need; the rest is the period that
  // the money is loaded for.
  const { today, ...month } = useThisMonth();
  // The currency has to come first, since the money is loaded in it. As long as it is missing, the
  // menu is left out, and the legend and graph wait for `money`.
  const { currency, offered, choose } = useMoneyByDayCurrency(month.start, month.end);
  const money = useMoneyByDay(month, currency);
  // Made once and placed either beside the title or, on a narrow screen, in a row of its own below
  // it.
  const key = money && <Key {...money} />;
  return (
    <>
      <PanelTitle title={TITLE}>
        {!isMobile && (
          <>
            <Text className="flex-1 text-typography-500 text-xs">{monthShortFormatter.format(noonOf(today))}</Text>
            {key}
          </>
        )}
        {currency && (
          <DisplayCurrencyMenu
            variant="outline"
            selectedCurrency={currency}
            onChange={choose}
            currencies={offered}
            testID="dashboard-money-currency"
          />
        )}
      </PanelTitle>
      {/* Other pages convert all money into one currency, so their sums for the same month are higher. */}
      {offered.length > 1 && (
        <Text className="pb-2 text-typography-500 text-xs">المبالغ المسعّرة بهذه العملة وحدها</Text>
      )}
      {isMobile && <View className="pb-3">{key}</View>}
      <View style={{ height: HEIGHT }}>{money && <Graph {...money} today={today.day} />}</View>
    </>
  );
}

/** What the clinic took in and paid on each day of this month, and what is expected. */
export function MoneyByDay() {
  // Checked out here so that the inner component, with its queries, is not even mounted before the
  // sync is complete. Sums over half the transactions would look like real ones.
  const { isFirstSyncCompleted } = useSystemStatus();
  return (
    <Panel className="h-auto" testID="dashboard-money">
      {isFirstSyncCompleted ? (
        <MoneyOfThisMonth />
      ) : (
        <>
          <PanelTitle title={TITLE} />
          <FirstSyncState variant="compact" name="المعاملات" />
        </>
      )}
    </Panel>
  );
}
