/*
 * Shows a patient's credit by currency or, if there is none, what was overpaid on treatments.
 * Amounts and abilities arrive ready in the state, and the card only chooses between them.
 * Settling credit is handed to the quick payment provider, converting overpayments to the callback
 * in the state. The conversion button is a component of its own because it is also shown without
 * the card.
 */
import { View } from 'react-native';
import { StyledCurrency } from '#/components/money/StyledCurrency';
import { InlineAction } from '#/components/summary/InlineAction';
import { SummaryCard } from '#/components/summary/SummaryCard';
import { WarningCaption } from '#/components/summary/WarningCaption';
import { Text } from '#/components/Text';
import { useIsMobile } from '#/components/viewport';
import { CONVERT_OVERPAYMENT_LABEL } from '#/records/payments/overpayment/overpaymentAbilities';
import type { useConvertTreatmentOverpayment } from '#/records/payments/overpayment/useConvertTreatmentOverpayment';
import type { useTreatmentOverpayments } from '#/records/payments/overpayment/useTreatmentOverpayments';
import { usePatientQuickPayment } from '#/records/payments/PatientQuickPaymentProvider';
import { ADD_PAYMENTS } from '#/records/payments/takePayment';

/**
 * An empty `credit` list makes the card fall back to overpayments. `hasCredit` may be true while
 * another currency is negative, so both the settle button and the caption about negative credit
 * can appear.
 */
export type PatientCreditState = {
  /** The patient's credit by currency; below 0 where more was used than was deposited. */
  credit: readonly (readonly [currency: string, amount: number])[];
  /** Whether the credit of any currency is positive. */
  hasCredit: boolean;
  /**
   * The totals are for display; `treatments` is what gets passed on when a conversion is
   * requested.
   */
  overpayments: Pick<ReturnType<typeof useTreatmentOverpayments>, 'treatments' | 'totalsByCurrency'>;
  requestConvertOverpayments: ReturnType<typeof useConvertTreatmentOverpayment>['requestConvertOverpayments'];
  /**
   * When false, the button is not rendered, but overpaid amounts can still be shown.
   */
  canOfferConversion: boolean;
};

/** Explains negative credit, which arises when two offline devices use the same credit. */
const NegativeCreditCaption = () => (
  <WarningCaption title="رصيد سالب" testID="patient-credit-negative">
    سُدّد من رصيد المريض أكثر مما أودعه، كأن يُسوّى الرصيد نفسه على جهازين دون اتصال. على المريض دفع هذا المبلغ.
  </WarningCaption>
);

type Props = { patientId: string; state: PatientCreditState };

/** The button that turns all overpayments into credit, if the member may do so. */
export const ConvertOverpayments = ({ patientId, state }: Props) =>
  state.canOfferConversion && (
    <InlineAction
      tone="warning"
      onPress={() =>
        state.requestConvertOverpayments({ treatments: state.overpayments.treatments, patientProfileId: patientId })
      }
      testID="convert-overpayments-to-credit"
    >
      {CONVERT_OVERPAYMENT_LABEL}
    </InlineAction>
  );

/** A patient's credit, or else their overpayments, with the buttons to use it or to convert them. */
export function PatientCreditCard({ patientId, state }: Props) {
  const { credit, hasCredit, overpayments, canOfferConversion } = state;
  const { openSettle } = usePatientQuickPayment();
  // One entry of credit, even a negative one, is enough to hide the overpaid amounts; the button
  // to convert them may still appear.
  const isOverpaidAlone = credit.length === 0;
  const amounts = isOverpaidAlone ? Object.entries(overpayments.totalsByCurrency) : credit;
  const kind = isOverpaidAlone ? 'overpaid' : 'amount';
  // One line is used for a single amount with a single button: 20 USD of credit and nothing to
  // convert, on a wide screen. The hook comes first because `&&` would otherwise skip it on some
  // renders, and hooks must run in the same order on each.
  const isOneLine = !useIsMobile() && credit.length === 1 && hasCredit && !canOfferConversion;
  return (
    <SummaryCard
      title={
        isOverpaidAlone ? (
          'مدفوع زيادة'
        ) : (
          <View className="flex-row items-center gap-1.5">
            <View className="size-2 rounded-full bg-info-600" />
            <Text className="text-typography-600 text-xs">رصيد المريض</Text>
          </View>
        )
      }
      contentClassName={isOneLine ? 'grow-0 flex-row items-center gap-3' : undefined}
      testID="patient-credit-card"
    >
      {amounts.map(([currency, amount]) => (
        <StyledCurrency
          key={currency}
          amount={amount}
          currency={currency}
          size="xl"
          variant={isOverpaidAlone || amount < 0 ? 'warning' : 'credit'}
          bold
          testID={`patient-credit-${kind}-${currency}`}
        />
      ))}
      {credit.some(([, amount]) => amount < 0) && <NegativeCreditCaption />}
      <View className={isOneLine ? undefined : 'mt-auto items-start'}>
        {hasCredit && (
          <InlineAction ability={ADD_PAYMENTS} onPress={openSettle} testID="patient-credit-settle">
            تسوية الرصيد
          </InlineAction>
        )}
        <ConvertOverpayments patientId={patientId} state={state} />
      </View>
    </SummaryCard>
  );
}
