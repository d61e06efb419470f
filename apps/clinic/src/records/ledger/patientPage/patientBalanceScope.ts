import { hasActiveFilters } from '#/library/lists/urlState/hasActiveFilters';
import type { UrlValues } from '#/library/lists/urlState/UrlParser';
import type { PatientBalanceScope } from '../patientBalance/createBuildPatientBalanceQuery';
import type { patientTransactionsParsers } from './patientPageParsers';

export type PatientTransactionsUrlState = UrlValues<typeof patientTransactionsParsers>;

/** Types and categories narrow the list alone: a balance without its payments would be none. */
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
