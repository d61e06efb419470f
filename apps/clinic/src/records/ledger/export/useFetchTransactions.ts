/*
 * Gives the export of a list of money a function that reads the list's rows from the database. The
 * hook collects the database, the organization and the home country during rendering, since hooks
 * can't be called later; the function it returns then builds the query and passes each decoded row
 * to the exporter's own `toItem`.
 */
import { useSystem } from '#/library/data/liveQueries';
import type { FetchRows } from '#/library/export/ExportConfig';
import { fetchAllDatabaseListRows } from '#/library/export/fetchAllRows';
import { useHomeCountry } from '#/library/locale/clinicCurrencies';
import { useOrganization } from '#/library/user/organizationContext';
import { createBuildTransactionsListQuery } from '../list/createBuildTransactionsListQuery';
import type { TransactionListRow } from '../list/TransactionListRow';
import { decodeTransactionRow } from '../list/transactionRows';
import type { TransactionSortKey } from '../list/transactionSorts';
import type { TransactionFilters } from '../transactionFilters';

type Listed = { filters: TransactionFilters; searchText: string; sort: TransactionSortKey };

/** Reads all rows of a list of money for its export. */
export const useFetchTransactions = ({ filters, searchText, sort }: Listed) => {
  const { db, dialect, dbHelpers } = useSystem();
  const { organizationId } = useOrganization();
  const country = useHomeCountry();
  // Nothing is read until the exporter calls this. The filters, search text and sort are those of
  // the render that made the function.
  const fetchRows: FetchRows<TransactionListRow> = (toItem, steps) => {
    const buildQuery = createBuildTransactionsListQuery(organizationId, filters, true, { sort, country });
    return fetchAllDatabaseListRows({
      table: 'transactions',
      buildQuery,
      filterText: searchText.trim(),
      toItem: (row) => toItem(decodeTransactionRow(row)),
      db,
      dialect,
      dbHelpers,
      ...steps,
    });
  };
  return fetchRows;
};
