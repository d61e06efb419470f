/*
 * Combines the patient's credit per currency with overpaid treatments into one state for the card.
 * Credit is looked up for the whole patient, while overpayments are also given the open treatment.
 */
import { useMemo } from 'react';
import { useCan } from '#/library/permissions/useCan';
import { creditToShow } from '#/records/payments/credit/patientBalance';
import { CREDIT_READ_ABILITY, usePatientBalance } from '#/records/payments/credit/usePatientBalance';
import { useConvertTreatmentOverpayment } from '#/records/payments/overpayment/useConvertTreatmentOverpayment';
import { useTreatmentOverpayments } from '#/records/payments/overpayment/useTreatmentOverpayments';
import type { PatientCreditState } from './PatientCreditCard';

type Page = { patientId: string; treatmentId: string | null };

/** The content of the credit card; null if there is nothing to show, or the member may not know it. */
export const usePatientCreditState = ({ patientId, treatmentId }: Page, rankOf: (currency: string) => number) => {
  const isReadable = useCan(CREDIT_READ_ABILITY).ok;
  const { balancesByCurrency, isLoading } = usePatientBalance(patientId);
  const overpayments = useTreatmentOverpayments({ patientId, treatmentId });
  const { canConvertOverpayment, requestConvertOverpayments } = useConvertTreatmentOverpayment();
  const state = useMemo<PatientCreditState | null>(() => {
    // Sorted by rank, with the currency code deciding between equal ranks, so that the order is
    // stable.
    const credit = creditToShow(balancesByCurrency).sort(
      ([one], [other]) => rankOf(one) - rankOf(other) || one.localeCompare(other),
    );
    // Without the permission, overpayments are withheld as well. With it, an overpayment is enough
    // to show the card even if there is no credit.
    if (!isReadable || (credit.length === 0 && !overpayments.isOverpaid)) return null;
    return {
      credit,
      hasCredit: credit.some(([, amount]) => amount > 0),
      overpayments,
      requestConvertOverpayments,
      canOfferConversion: overpayments.isOverpaid && canConvertOverpayment,
    };
  }, [balancesByCurrency, isReadable, overpayments, canConvertOverpayment, requestConvertOverpayments, rankOf]);
  // `isLoading` is returned separately, because a null state may also mean that the balance has
  // not arrived.
  return { state, isLoading };
};
