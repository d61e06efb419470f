/*
 * Turns filters, a sort and typed text into a list query that pages can be cut from. The filters
 * become conditions, the typed text adds more of them along with the tables they read,
 * `transactionIdsBetween` picks the ids, and `completedTransactions` fetches their rows. The
 * caller executes the result, and can narrow or bound it before that.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, type RawBuilder, sql } from 'kysely';
import type { DbHelpers } from '#/library/data/dbHelpers';
import { completedList } from '#/library/lists/paging/completedList';
import type { Bounds, ListQuery } from '#/library/lists/paging/ListQuery';
import { dayConditions, transactionConditions } from '../transactionConditions';
import type { TransactionFilters } from '../transactionFilters';
import { completedTransactions } from './completedTransactions';
import { findTransactions, ofCalledFirst } from './findTransactions';
import { transactionIdsBetween } from './transactionIdsBetween';
import type { TransactionQueryRow } from './transactionRows';
import type { TransactionSortKey } from './transactionSorts';

/** The clinic's transactions, unpaid ones first; in a search, those of the very patient who was typed. */
export const createBuildTransactionsListQuery =
  (
    organizationId: string,
    filters: TransactionFilters,
    withCurrencyAmounts: boolean,
    { sort, country }: { sort: TransactionSortKey; country?: string | null },
  ) =>
  (db: Kysely<ClinicDatabase>, _dialect: 'sqlite3', dbHelpers: DbHelpers, filterText = '') => {
    const isOfClinic = sql<boolean>`transactions.organization_id = ${organizationId}`;
    // The clinic's condition counts as the one that is always there: `transactionIdsBetween` takes
    // a second condition as a sign that the list is narrowed.
    const filtered = [isOfClinic, ...transactionConditions(filters)];
    // Only the search reads these day conditions; the list itself gets the days through `days`,
    // where each section compares its own instant.
    const listed = [...filtered, ...dayConditions(filters, sql`coalesce(transactions.paid_at, transactions.due_at)`)];
    const search = { organizationId, country, typed: filterText, listed };
    const found = findTransactions(db, search);
    const listOf = (
      conditions: readonly RawBuilder<boolean>[],
      bounds: Bounds<TransactionQueryRow>,
    ): ListQuery<TransactionQueryRow> => {
      const ids = transactionIdsBetween(db, { sort, days: filters, conditions, tables: found.tables, bounds });
      const rows = completedList(ids, (shown) => completedTransactions(db, dbHelpers, withCurrencyAmounts, shown));
      return {
        ...rows,
        // Both return a new list: `where` adds a condition and keeps the bounds, `between`
        // replaces the bounds and keeps the conditions.
        where: (condition) => listOf([...conditions, condition], bounds),
        between: (others) => listOf(conditions, others),
      };
    };
    return ofCalledFirst(listOf([...filtered, ...found.conditions], {}), search);
  };
