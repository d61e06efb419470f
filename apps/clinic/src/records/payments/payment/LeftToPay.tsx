/*
 * Shows a small line with the open amount under the payment form. The treatment chosen in the form
 * drives a live query, so the line changes with the choice and with the payments recorded.
 */
import { roundToCents } from '@quorvelane/domain/currencies';
import { hasPositiveAmount } from '@quorvelane/domain/transactionKinds';
import { useMemo } from 'react';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { StyledCurrency } from '#/components/money/StyledCurrency';
import { Text } from '#/components/Text';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { createBuildTreatmentPaymentStateQuery } from '#/records/money/treatmentPaymentSql';

/** What is still to be paid for the treatment chosen in the form. */
export function LeftToPay() {
  const treatmentId = useFormValue<string>('treatment_id');
  // No treatment chosen means no query, and therefore no line.
  const build = useMemo(
    () => (treatmentId ? createBuildTreatmentPaymentStateQuery(treatmentId) : skipToken),
    [treatmentId],
  );
  const treatment = useLiveQuery(build, 'payment-form:left-to-pay').data?.[0];
  const left = Number(treatment?.remaining_amount ?? 0);
  // Stays empty while loading, when the treatment is fully paid, and when it is overpaid, since
  // the remaining amount is then below 0.
  if (!treatment || !hasPositiveAmount(left)) return null;
  return (
    <Text className="text-typography-500 text-xs">
      {'باقٍ '}
      <StyledCurrency amount={roundToCents(left)} currency={treatment.currency} size="xs" bold />
    </Text>
  );
}
