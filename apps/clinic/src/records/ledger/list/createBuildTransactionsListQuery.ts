import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, type RawBuilder, sql } from 'kysely';
import type { DbHelpers } from '#/library/data/dbHelpers';
import { completedList } from '#/library/lists/paging/completedList';
import type { Bounds, ListQuery } from '#/library/lists/paging/ListQuery';
import { transactionConditions } from '../transactionConditions';
import type { TransactionFilters } from '../transactionFilters';
import { completedTransactions } from './completedTransactions';
import { findTransactions } from './findTransactions';
import { transactionIdsBetween } from './transactionIdsBetween';
import type { TransactionQueryRow } from './transactionRows';
import type { TransactionSortKey } from './transactionSorts';

/** The clinic's transactions, unpaid ones first. */
export const createBuildTransactionsListQuery =
  (
    organizationId: string,
    filters: TransactionFilters,
    withCurrencyAmounts: boolean,
    { sort, country }: { sort: TransactionSortKey; country?: string | null },
  ) =>
  (db: Kysely<ClinicDatabase>, _dialect: 'sqlite3', dbHelpers: DbHelpers, filterText = '') => {
    const found = findTransactions(db, { organizationId, country, typed: filterText });
    const listOf = (
      conditions: readonly RawBuilder<boolean>[],
      bounds: Bounds<TransactionQueryRow>,
    ): ListQuery<TransactionQueryRow> => {
      const ids = transactionIdsBetween(db, { sort, days: filters, conditions, tables: found.tables, bounds });
      const rows = completedList(ids, (shown) => completedTransactions(db, dbHelpers, withCurrencyAmounts, shown));
      return {
        ...rows,
        where: (condition) => listOf([...conditions, condition], bounds),
        between: (others) => listOf(conditions, others),
      };
    };
    return listOf(
      [sql`transactions.organization_id = ${organizationId}`, ...transactionConditions(filters), ...found.conditions],
      {},
    );
  };
