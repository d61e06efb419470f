/*
 * Gives the ledger's filters and their setter as a pair, like `useState`, with the address as the
 * only store. Reading and writing both pass through the renaming of keys, so callers see just the
 * names of `TransactionFilters`.
 */
import { useCallback, useMemo } from 'react';
import { useUrlState } from '#/library/lists/urlState/useUrlState';
import { useOrganization } from '#/library/user/organizationContext';
import type { TransactionFilters } from '#/records/ledger/transactionFilters';
import {
  allTransactionsFiltersParsersByUrlKey,
  transactionFiltersFromUrl,
  transactionFiltersToUrl,
} from './allTransactionsFiltersUrl';

/** The filters of the ledger, which the screen keeps in its address. */
export const useAllTransactionsFilters = () => {
  const { organizationId } = useOrganization();
  const [state, setState] = useUrlState(allTransactionsFiltersParsersByUrlKey, organizationId);
  const filters = useMemo(() => transactionFiltersFromUrl(state), [state]);
  // Takes the whole set of filters and not a patch: to change one, spread the current ones.
  const setFilters = useCallback((next: TransactionFilters) => setState(transactionFiltersToUrl(next)), [setState]);
  return [filters, setFilters] as const;
};
