/*
 * Lays out the clinic's profit and four figures behind it: money collected, expenses, payouts to
 * doctors, and treatments. The cards are built once as keyed elements and then placed in one of
 * two ways. On wider screens they form a single row; on a phone the profit stands alone above a
 * line, with the others wrapping below it.
 */
import { View } from 'react-native';
import { DOT } from '#/components/lists/WholeParts';
import { type CurrencyTone, StyledCurrency } from '#/components/money/StyledCurrency';
import { FigureRow } from '#/components/summary/FigureRow';
import { SummaryCard } from '#/components/summary/SummaryCard';
import { Text } from '#/components/Text';
import { useIsMobile } from '#/components/viewport';
import { useLocale } from '#/library/locale/LocaleProvider';
import { formatPatientCount } from '#/records/patients/formatPatientCount';
import { useInsightsFigures } from '../figures/useInsightsFigures';
import { getExpenseToIncomeRatio } from './getExpenseToIncomeRatio';

const NOTE_LOOK = 'text-typography-500 text-xs';
/**
 * The right-to-left mark. A sentence that begins with a percentage in Latin digits would run left to right without it.
 */
const RLM = '\u200f';

/** The clinic's profit in the period, and the sums of which it consists. */
export function HeadlineFigures() {
  const { kpi, currency } = useInsightsFigures();
  const { amountFormatter, percentFormatter } = useLocale();
  const isMobile = useIsMobile();

  // Null where there is no share to show; the note under the expenses is then left out.
  const expenseShare = getExpenseToIncomeRatio(kpi.total_expenses, kpi.total_collected);
  // Zero is shown in the neutral tone, so that a period without expenses, for example, doesn't
  // show its 0 in the tone of a loss.
  const sum = (amount: number, variant: CurrencyTone) => (
    <StyledCurrency amount={amount} currency={currency} variant={amount ? variant : 'neutral'} size="xl" bold />
  );

  // Kept apart from `others` because the phone layout sets it above the dividing line. It has a
  // key because the wide layout puts it into the same array as the others. Only a loss changes its
  // tone: a profit of 0 or more stays neutral.
  const answer = (
    <SummaryCard key="profit" title="ربح العيادة">
      <StyledCurrency
        amount={kpi.total_org_profit}
        currency={currency}
        variant={kpi.total_org_profit < 0 ? 'negative' : 'neutral'}
        size="2xl"
        bold
      />
      <Text className={NOTE_LOOK}>بعد النفقات وما دُفع للأطباء</Text>
    </SummaryCard>
  );
  // An array, not a fragment, so that the phone layout can wrap each card in a view of its own and
  // reuse the card's key for it. Notes that would say nothing are omitted: the value of the
  // treatments at 0, and the number of patients where no treatment is counted.
  const others = [
    <SummaryCard key="collected" title="المقبوض">
      {sum(kpi.total_collected, 'positive')}
      {kpi.total_treatment_amount > 0 && (
        <Text className={NOTE_LOOK}>
          عن معالجات بقيمة{' '}
          <StyledCurrency
            amount={kpi.total_treatment_amount}
            currency={currency}
            size="xs"
            isSymbolHidden
            className="text-typography-500"
          />
        </Text>
      )}
    </SummaryCard>,
    <SummaryCard key="expenses" title="النفقات">
      {sum(kpi.total_expenses, 'negative')}
      {expenseShare !== null && (
        <Text className={NOTE_LOOK}>{`${RLM}${percentFormatter.format(expenseShare)} من المقبوض`}</Text>
      )}
    </SummaryCard>,
    <SummaryCard key="payouts" title="المدفوع للأطباء">
      {sum(kpi.total_doctor_profit, 'negative')}
      <Text className={NOTE_LOOK}>عدا المالكين</Text>
    </SummaryCard>,
    <SummaryCard key="treatments" title="المعالجات">
      {kpi.treatment_started_count > 0 ? (
        <>
          <Text className="font-num-bold text-xl">{amountFormatter.format(kpi.treatment_started_count)}</Text>
          <Text className={NOTE_LOOK}>
            {[formatPatientCount(kpi.patient_treated_count, amountFormatter.format), 'بحركة مالية'].join(DOT)}
          </Text>
        </>
      ) : (
        <Text className="text-typography-500">لا معالجات بحركة مالية</Text>
      )}
    </SummaryCard>,
  ];

  if (!isMobile) {
    return (
      <View className="flex-row">
        <FigureRow testID="insights-headline">{[answer, ...others]}</FigureRow>
      </View>
    );
  }
  // Each figure takes at least half of the width and grows into what is left of its row. Four
  // short figures thus make two rows of two, while one with a long sum pushes its neighbour to the
  // next row.
  return (
    <View testID="insights-headline" className="gap-4">
      {answer}
      <View className="h-px bg-outline-200" />
      <View className="flex-row flex-wrap gap-y-3">
        {others.map((figure) => (
          // A sum that needs more than half of the width gets all of it.
          <View key={figure.key} className="min-w-1/2 max-w-full grow pe-2">
            {figure}
          </View>
        ))}
      </View>
    </View>
  );
}
