import { useMemo } from 'react';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { createBuildTreatmentPaymentStateQuery } from './treatmentPaymentSql';
import { getTreatmentPaymentState, hasReceivedPayments, type TreatmentPaymentState } from './treatmentPaymentState';

type TreatmentId = string | null | undefined;

const useBill = (treatmentId: TreatmentId) => {
  const build = useMemo(
    () => (treatmentId ? createBuildTreatmentPaymentStateQuery(treatmentId) : skipToken),
    [treatmentId],
  );
  const row = useLiveQuery(build, 'treatment:payment-state').data?.[0];
  return useMemo(() => row && { ...row, remainingAmount: row.remaining_amount }, [row]);
};

/**
 * The payment state of a treatment; undefined until it has loaded. Only for users who can read the whole bill: without
 * the price, a treatment would seem to be paid.
 */
export const useTreatmentPaymentState = (treatmentId: TreatmentId): TreatmentPaymentState | undefined => {
  const bill = useBill(treatmentId);
  return useMemo(() => bill && getTreatmentPaymentState(bill), [bill]);
};

/** Whether anything was paid for a treatment; false until it has loaded. */
export const useTreatmentHasPayments = (treatmentId: TreatmentId): boolean => {
  const bill = useBill(treatmentId);
  return bill !== undefined && hasReceivedPayments(bill);
};
