import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, type RawBuilder, sql } from 'kysely';
import { anyOf } from '../../../library/data/anyOf';
import type { DbHelpers } from '../../../library/data/dbHelpers';
import { arabicLikeContains } from '../../../library/data/search/arabicLikeContains';
import { searchWords } from '../../../library/data/search/searchWords';
import { completedList } from '../../../library/lists/paging/completedList';
import { treatmentTypesNamedLike } from '../../services/treatmentTypeNames';
import { dayConditions, transactionConditions } from '../transactionConditions';
import type { TransactionFilters } from '../transactionFilters';
import { transactionRows } from './transactionRows';
import type { TransactionSortKey } from './transactionSorts';

type Condition = RawBuilder<boolean>;

const mentions = (db: Kysely<ClinicDatabase>, organizationId: string, word: string): Condition => {
  const patients = sql`(select id from patient_profiles
    where ${arabicLikeContains(sql`coalesce(first_name, '') || ' ' || coalesce(last_name, '')`, word)})`;
  return anyOf([
    sql`transactions.patient_profile_id in ${patients}`,
    sql`transactions.treatment_id in (select id from treatments where patient_profile_id in ${patients}
      or treatment_type_id in ${treatmentTypesNamedLike(db, organizationId, word)})`,
    arabicLikeContains(sql.ref('transactions.notes'), word),
    sql`transactions.payment_group_id in (
      select id from payment_groups where ${arabicLikeContains(sql.ref('notes'), word)})`,
  ]);
};

const paidAt = sql.ref('transactions.paid_at');

const orderOf = (sort: TransactionSortKey): RawBuilder<unknown>[] => {
  if (sort === 'recentlyRecorded') return [sql`transactions.created_at desc`, sql`transactions.id desc`];
  const direction = sql.raw(sort === 'oldestPaid' ? 'asc' : 'desc');
  return [
    sql`${paidAt} is not null`,
    sql`${paidAt} ${direction}`,
    sql`transactions.payment_group_id ${direction}`,
    sql`transactions.id ${direction}`,
  ];
};

/** The clinic's money as its lists show it: what is only due comes first. */
export const createBuildTransactionsListQuery =
  (
    organizationId: string,
    filters: TransactionFilters,
    withCurrencyAmounts: boolean,
    { sort }: { sort: TransactionSortKey },
  ) =>
  (db: Kysely<ClinicDatabase>, _dialect: 'sqlite3', dbHelpers: DbHelpers, filterText = '') => {
    let ids = db
      .selectFrom('transactions')
      .select('transactions.id')
      .where('transactions.organization_id', '=', organizationId);
    const conditions = [
      ...transactionConditions(filters),
      ...dayConditions(filters, sql`coalesce(transactions.paid_at, transactions.due_at)`),
      ...searchWords(filterText).map((word) => mentions(db, organizationId, word)),
    ];
    for (const condition of conditions) ids = ids.where(condition);
    for (const term of orderOf(sort)) ids = ids.orderBy(term as never);
    return completedList(ids, (shown) => {
      let rows = transactionRows(db, dbHelpers, withCurrencyAmounts).where('transactions.id', 'in', shown);
      for (const term of orderOf(sort)) rows = rows.orderBy(term as never);
      return rows;
    });
  };
