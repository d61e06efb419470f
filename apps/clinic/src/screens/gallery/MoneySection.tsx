/*
 * Shows how money is presented: summary cards, exchange rates in their different states, and a
 * graph of six months with its legend. The figures are constants, so nothing is fetched or
 * converted. Two pieces of state make the cards respond, one for the chosen currency and one for
 * the settled balance. The graph and the legend read the same rows, so the legend's amounts agree
 * with the end of the curves.
 */
import { useState } from 'react';
import { useWindowDimensions, View } from 'react-native';
import { StyledCurrency } from '#/components/money/StyledCurrency';
import { FilteredCaption } from '#/components/summary/FilteredCaption';
import { InlineAction } from '#/components/summary/InlineAction';
import { LegendRow } from '#/components/summary/LegendRow';
import { SummaryCard } from '#/components/summary/SummaryCard';
import { FINANCIAL_SERIES, FinancialGraph } from '#/records/money/graph/FinancialGraph';
import { CrossCurrencyHelper } from '#/records/money/rates/CrossCurrencyHelper';
import { CrossCurrencyRateLine } from '#/records/money/rates/CrossCurrencyRateLine';
import { ConvertedCaption } from '#/records/money/rates/convertedTotals/ConvertedCaption';
import { DisplayCurrencyMenu } from '#/records/money/rates/convertedTotals/DisplayCurrencyMenu';
import { type CurrencyRateState, MISSING_RATE } from '#/records/money/rates/currencyRateState';
import { Sample } from './Sample';

const rate = { buy_rate: 9250, sell_rate: 9300, timestamp: new Date('2026-12-01T09:00:00.000Z') };
/**
 * `status` is the React key in both lists below, so each state needs a status of its own. The
 * first two share one rate and differ in status alone, which leaves the status as the reason for
 * any difference between them.
 */
const STATES: readonly CurrencyRateState[] = [{ status: 'ok', rate }, { status: 'stale', rate }, MISSING_RATE];
const PAIR = { fromCurrency: 'USD', toCurrency: 'SYP' };

const MONTHS = ['تمّوز', 'آب', 'أيلول', 'تشرين الأول', 'تشرين الثاني', 'كانون الأول'];
/**
 * Straight lines computed from the position of the month. The first row has income 182,000 and
 * expenses 96,000; the last, with index 5, has 302,000 and 61,000, and a doctor's profit of
 * 106,000. That last row is what the legend prints, looked up with the keys of `FINANCIAL_SERIES`,
 * so the property names must match those keys.
 */
const DATA = MONTHS.map((x, index) => ({
  x,
  income: 182_000 + index * 24_000,
  expenses: 96_000 - index * 7_000,
  doctorProfit: 61_000 + index * 9_000,
}));
const [NARROWEST_GRAPH, WIDEST_GRAPH] = [320, 640];

export function MoneySection() {
  // Changes the currency in which 705 is shown, not the amount: no conversion takes place when
  // another currency is picked.
  const [currency, setCurrency] = useState('USD');
  // Both actions on the balance card flip this same flag, so either one takes the balance from 25
  // to 0 and back again.
  const [isSettled, setIsSettled] = useState(false);
  // Takes 32 off the window's width, then keeps the result between 320 and 640. A window of 400
  // gives 368, one of 1200 gives 640, and one of 340 would give 308 but is raised to 320. The hook
  // makes the graph follow a resized window.
  const width = Math.max(NARROWEST_GRAPH, Math.min(WIDEST_GRAPH, useWindowDimensions().width - 32));
  return (
    <>
      <Sample title="أرقام الصفحة">
        <View className="w-full flex-row flex-wrap gap-6">
          <SummaryCard title="المتبقّي" titleAccessory={<FilteredCaption />}>
            <StyledCurrency amount={275} currency="USD" variant="negative" size="xl" bold />
          </SummaryCard>
          <SummaryCard
            title="الإجماليّ"
            titleAccessory={<DisplayCurrencyMenu selectedCurrency={currency} onChange={setCurrency} />}
          >
            <StyledCurrency amount={705} currency={currency} size="xl" bold />
            <ConvertedCaption missingConversions={0} staleConversions={1} />
          </SummaryCard>
          <SummaryCard title="رصيد المريض">
            <StyledCurrency amount={isSettled ? 0 : 25} currency="USD" variant="credit" size="xl" bold />
            <InlineAction onPress={() => setIsSettled(!isSettled)}>تسوية الرصيد</InlineAction>
            <InlineAction tone="warning" onPress={() => setIsSettled(!isSettled)}>
              تحويل الزيادة إلى رصيد
            </InlineAction>
          </SummaryCard>
        </View>
      </Sample>
      <Sample title="سعر الصرف في صفّ، وتحت حقول المبلغ">
        <View className="w-full max-w-[480px] gap-3">
          {STATES.map((state) => (
            <CrossCurrencyRateLine key={state.status} state={state} {...PAIR} />
          ))}
          {STATES.map((state) => (
            <CrossCurrencyHelper key={state.status} state={state} {...PAIR} variant="walletTransfer" />
          ))}
        </View>
      </Sample>
      <Sample title="مال العيادة شهرًا بشهر">
        <View className="gap-3">
          <FinancialGraph data={DATA} width={width} height={280} currency="USD" />
          <View className="flex-row flex-wrap justify-center gap-4">
            {FINANCIAL_SERIES.map(({ key, name, dotClassName }) => (
              <LegendRow key={key} label={name} dotClassName={dotClassName}>
                <StyledCurrency amount={DATA.at(-1)?.[key]} currency="USD" size="sm" />
              </LegendRow>
            ))}
          </View>
        </View>
      </Sample>
    </>
  );
}
