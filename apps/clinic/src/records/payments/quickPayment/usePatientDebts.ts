import { useDefaultCurrency } from '#/library/locale/clinicCurrencies';
import { usePayableTreatments } from '../credit/usePayableTreatments';

type Options = { patientProfileId: string | null | undefined; organizationId: string };

/**
 * The treatments that a patient still has to pay for, in the order in which a payment pays them off: smallest debt
 * first.
 */
export const usePatientDebts = (options: Options) =>
  usePayableTreatments({ ...options, sortBy: 'remaining_amount', preferredCurrency: useDefaultCurrency() });
