/*
 * Turns a treatment's price and payment state into a row of labelled sums. The price comes from
 * the treatment, the state from its bill, and either can be missing without hiding the other. A
 * fully paid treatment gets a badge in place of payment sums, and the row disappears when there is
 * neither a sum nor a badge to show.
 */
import Check from 'lucide-react-native/icons/check';
import { View } from 'react-native';
import { Badge } from '#/components/Badge';
import { type CurrencyTone, StyledCurrency } from '#/components/money/StyledCurrency';
import { FigureRow } from '#/components/summary/FigureRow';
import { Text } from '#/components/Text';
import type { TreatmentPaymentState } from '#/records/money/treatmentPaymentState';
import type { PageTreatment } from './pageTreatment';
import { useTreatmentBill } from './useTreatmentBill';

type Figure = { label: string; amount: number; tone?: CurrencyTone };

/**
 * Derives the sums that the state does not carry from the price. With a price of 100 and 40
 * remaining, 60 was paid; with a price of 100 and an excess of 30, 130 was paid. Fully paid gives
 * an empty list, since the badge says it.
 */
const paymentFigures = (price: number, state: TreatmentPaymentState): Figure[] => {
  switch (state.state) {
    case 'unpaid':
      return [{ label: 'المتبقي', amount: state.amount, tone: 'negative' }];
    case 'partially-paid':
      return [
        { label: 'المدفوع', amount: price - state.remaining, tone: 'positive' },
        { label: 'المتبقي', amount: state.remaining, tone: 'negative' },
      ];
    case 'fully-paid':
      return [];
    case 'overpaid':
      return [
        { label: 'المدفوع', amount: price + state.excess, tone: 'positive' },
        { label: 'مدفوع زيادة', amount: state.excess, tone: 'warning' },
      ];
  }
};

/** What a treatment costs and what is left to pay, as far as the member may know. */
export function TreatmentFigures({ treatment }: { treatment: PageTreatment }) {
  const { amount, currency } = treatment;
  const { state } = useTreatmentBill(treatment);
  // Compared with null so that a price of 0 is still shown; null covers a price that was removed
  // for this member.
  const price = amount === null ? [] : [{ label: 'المبلغ', amount }];
  const figures: Figure[] = [...price, ...(state ? paymentFigures(amount ?? 0, state) : [])];
  const isPaid = state?.state === 'fully-paid';
  // The badge has to be checked as well: a fully paid treatment without a visible price has no
  // figures but still something to show.
  if (figures.length === 0 && !isPaid) return null;
  return (
    <FigureRow testID="treatment-figures" isTight>
      {figures.map(({ label, tone, ...figure }) => (
        <View key={label}>
          <Text className="text-typography-500 text-xs">{label}</Text>
          <StyledCurrency amount={figure.amount} currency={currency} size="lg" variant={tone} />
        </View>
      ))}
      {isPaid && (
        <View className="grow justify-center">
          <Badge tone="finished" icon={Check}>
            مدفوعة بالكامل
          </Badge>
        </View>
      )}
    </FigureRow>
  );
}
