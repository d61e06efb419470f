/*
 * Shows how far a treatment is paid, as one short line of text. The state chooses the wording:
 * unpaid and fully paid are fixed words, while partially paid and overpaid also show an amount
 * taken from the state. The conversion callback is used only for an overpaid treatment, where its
 * presence turns a plain notice into a button.
 */
import PiggyBank from 'lucide-react-native/icons/piggy-bank';
import TriangleAlert from 'lucide-react-native/icons/triangle-alert';
import { Pressable, View } from 'react-native';
import { Icon } from '#/components/Icon';
import { StyledCurrency } from '#/components/money/StyledCurrency';
import { useInlineActionUnderline } from '#/components/summary/useInlineActionUnderline';
import { Text } from '#/components/Text';
import type { TreatmentPaymentState } from '#/records/money/treatmentPaymentState';

type Props = {
  state: TreatmentPaymentState;
  currency: string | null;
  /** Adds a button to convert an overpayment to the patient's credit. */
  onConvertOverpayment?: () => void;
};

/** The payment state of a treatment, with the remaining or overpaid amount. */
export function TreatmentPaymentStatusLine({ state, currency, onConvertOverpayment }: Props) {
  // Each amount is read inside the case of its own state: the remaining amount when partly paid,
  // the excess when overpaid. The callback is ignored in the other states.
  switch (state.state) {
    case 'unpaid':
      return <Text className="text-error-600 text-xs">غير مدفوعة</Text>;
    case 'partially-paid':
      return (
        <Text className="text-typography-500 text-xs">
          {'باقٍ '}
          <StyledCurrency amount={state.remaining} currency={currency} size="xs" variant="negative" bold />
        </Text>
      );
    case 'fully-paid':
      return <Text className="text-typography-500 text-xs">مدفوعة بالكامل</Text>;
    case 'overpaid':
      return <Overpaid excess={state.excess} currency={currency} onConvert={onConvertOverpayment} />;
  }
}

type OverpaidProps = { excess: number; currency: string | null; onConvert?: () => void };

function Overpaid({ excess, currency, onConvert }: OverpaidProps) {
  // Called before the early return below, because hooks have to run in the same order on each
  // render. It is told whether there is an action at all.
  const { underline, style } = useInlineActionUnderline(onConvert !== undefined);
  const line = (
    <>
      <Icon as={TriangleAlert} className="size-3.5 text-warning-700" />
      <Text className="text-warning-700 text-xs" style={style}>
        {'مدفوع '}
        <StyledCurrency amount={excess} currency={currency} size="xs" variant="warning" bold />
        {' زيادة'}
      </Text>
    </>
  );
  // Without a callback, the same line goes into a plain view, which handles no presses itself.
  if (!onConvert) return <View className="flex-row items-center gap-1">{line}</View>;
  return (
    <Pressable
      role="button"
      aria-label="تحويل المبلغ الزائد إلى رصيد"
      testID="treatment-overpaid-notice"
      hitSlop={8}
      onPress={onConvert}
      className="flex-row items-center gap-1"
    >
      {line}
      {/* Touch screens get an icon, because the words aren't underlined there. */}
      {!underline && (
        <View
          testID="treatment-overpaid-action"
          className="-my-1 size-6 items-center justify-center rounded-full border border-outline-300"
        >
          <Icon as={PiggyBank} className="size-3.5 text-warning-700" />
        </View>
      )}
    </Pressable>
  );
}
