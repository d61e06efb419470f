import { useSystem } from '#/library/data/liveQueries';
import { fetchAllDatabaseListRows } from '#/library/export/fetchAllRows';
import { useHomeCountry } from '#/library/locale/clinicCurrencies';
import { useOrganization } from '#/library/user/organizationContext';
import { createBuildTransactionsListQuery } from '../list/createBuildTransactionsListQuery';
import { decodeTransactionRow } from '../list/transactionRows';
import type { TransactionSortKey } from '../list/transactionSorts';
import type { TransactionFilters } from '../transactionFilters';

type Listed = { filters: TransactionFilters; searchText: string; sort: TransactionSortKey };

/** Reads all rows of a list of money for its export. */
export const useFetchTransactions = ({ filters, searchText, sort }: Listed) => {
  const { db, dialect, dbHelpers } = useSystem();
  const { organizationId } = useOrganization();
  const country = useHomeCountry();
  return async (signal: AbortSignal) => {
    const buildQuery = createBuildTransactionsListQuery(organizationId, filters, true, { sort, country });
    const filterText = searchText.trim();
    const rows = await fetchAllDatabaseListRows({ buildQuery, filterText, db, dialect, dbHelpers, signal });
    return rows.map(decodeTransactionRow);
  };
};
