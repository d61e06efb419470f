import { useRestoreUrlStateOnFocus } from '#/library/lists/urlState/useRestoreUrlStateOnFocus';
import { allTransactionsFiltersParsersByUrlKey } from './allTransactionsFiltersUrl';

/** Draws nothing: gives whoever comes back to the clinic's money the filters with which they left it. */
export function AllTransactionsFilterMemory({ organizationId }: { organizationId: string }) {
  useRestoreUrlStateOnFocus({
    storageKey: `allTransactionsFilters.v1:${organizationId}`,
    parsers: allTransactionsFiltersParsersByUrlKey,
    clinicId: organizationId,
  });
  return null;
}
