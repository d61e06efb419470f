import { hasActiveFilters } from '#/library/lists/urlState/hasActiveFilters';
import type { UrlValues } from '#/library/lists/urlState/UrlParser';
import type { PatientBalanceScope } from '../patientBalance/createBuildPatientBalanceQuery';
import type { patientTransactionsParsers } from './patientPageParsers';

export type PatientTransactionsUrlState = UrlValues<typeof patientTransactionsParsers>;

/**
 * The filters that apply to the balance. Those by type and category apply to the list alone: a balance without payments
 * would be wrong.
 */
export const patientBalanceScope = (
  { xServices, xStatus, xTreatment, xFrom, xTo }: PatientTransactionsUrlState,
  { patientId, treatmentId = null }: { patientId: string; treatmentId?: string | null },
): PatientBalanceScope => {
  const period = { startDate: xFrom, endDate: xTo };
  const filters = treatmentId
    ? period
    : { treatmentTypeIds: xServices, treatmentStatuses: xStatus, treatmentId: xTreatment, ...period };
  return { patientId, treatmentId, filters: hasActiveFilters(filters) ? filters : null };
};
