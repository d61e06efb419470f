import { useRestoreUrlStateOnFocus } from '#/library/lists/urlState/useRestoreUrlStateOnFocus';
import { allTransactionsFiltersParsersByUrlKey } from './allTransactionsFiltersUrl';

/** Renders nothing: restores the ledger's last filters when somebody comes back to it. */
export function AllTransactionsFilterMemory({ organizationId }: { organizationId: string }) {
  useRestoreUrlStateOnFocus({
    storageKey: `allTransactionsFilters.v1:${organizationId}`,
    parsers: allTransactionsFiltersParsersByUrlKey,
    clinicId: organizationId,
  });
  return null;
}
