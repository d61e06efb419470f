import { useDefaultCurrency } from '#/library/locale/clinicCurrencies';
import { usePayableTreatments } from '../credit/usePayableTreatments';

type Options = { patientProfileId: string | null | undefined; organizationId: string };

/** What a patient has still to pay, in the order in which a payment pays it off: the least first. */
export const usePatientDebts = (options: Options) =>
  usePayableTreatments({ ...options, sortBy: 'remaining_amount', preferredCurrency: useDefaultCurrency() });
