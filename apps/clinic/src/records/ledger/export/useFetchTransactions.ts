import { useSystem } from '#/library/data/liveQueries';
import { fetchAllDatabaseListRows } from '#/library/export/fetchAllRows';
import { useHomeCountry } from '#/library/locale/clinicCurrencies';
import { useOrganization } from '#/library/user/organizationContext';
import type { Steps } from '#/utils/inSteps';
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
  return (steps: Steps) => {
    const buildQuery = createBuildTransactionsListQuery(organizationId, filters, true, { sort, country });
    return fetchAllDatabaseListRows({
      table: 'transactions',
      buildQuery,
      filterText: searchText.trim(),
      decode: decodeTransactionRow,
      db,
      dialect,
      dbHelpers,
      ...steps,
    });
  };
};
