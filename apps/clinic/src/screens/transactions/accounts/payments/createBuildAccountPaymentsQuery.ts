import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, type RawBuilder, sql } from 'kysely';
import type { DbHelpers } from '#/library/data/dbHelpers';
import { completedList } from '#/library/lists/paging/completedList';
import type { ListQuery } from '#/library/lists/paging/ListQuery';
import { completedTransactions } from '#/records/ledger/list/completedTransactions';
import { findTransactions, ofCalledFirst } from '#/records/ledger/list/findTransactions';
import { decodeTransactionRow } from '#/records/ledger/list/transactionRows';

type Condition = RawBuilder<boolean>;

/** Some of the clinic's `transactions`: what it paid to one lab or member. */
export type AccountPayments = {
  organizationId: string;
  /** The clinic's country: phone numbers in a search are typed as they are dialled there. */
  country?: string | null;
  conditions: readonly Condition[];
  /** What a word of the search finds beside patients, services and notes. */
  isAlsoFound?: (word: string) => readonly Condition[];
  /** The order of payments that were made at the same time. */
  idOrder: 'asc' | 'desc';
};

const withTreatment = (rows: ReturnType<typeof completedTransactions>) =>
  rows.select([
    'treatments.amount as treatment_amount',
    'treatments.currency as treatment_currency',
    'treatments.assigned_organization_member_profit_share as treatment_profit_share',
  ]);
type AccountPaymentQueryRow = Awaited<ReturnType<ReturnType<typeof withTreatment>['execute']>>[number];

export const decodeAccountPayment = (row: AccountPaymentQueryRow) => ({ ...row, ...decodeTransactionRow(row) });
export type AccountPayment = ReturnType<typeof decodeAccountPayment>;

// Never null, so that rows can be compared by it. Payments that are only due come last.
const PAID = sql`coalesce(transactions.paid_at, '')`;
const PAYMENT = sql`coalesce(transactions.payment_group_id, '')`;

const isBehind = ({ paid_at, payment_group_id, id }: AccountPaymentQueryRow, idOrder: AccountPayments['idOrder']) => {
  const [paid, payment] = [paid_at ?? '', payment_group_id ?? ''];
  const isNextId = sql`transactions.id ${sql.raw(idOrder === 'asc' ? '>' : '<')} ${id}`;
  return sql<boolean>`(${PAID} < ${paid}
    or (${PAID} = ${paid} and (${PAYMENT} > ${payment} or (${PAYMENT} = ${payment} and ${isNextId}))))`;
};

/**
 * The payments of an account, the latest first; the rows of one payment lie side by side. A page never ends within a
 * payment: a month's payout may have more rows than a page, and would seem to be less than was paid.
 */
export const createBuildAccountPaymentsQuery =
  ({ organizationId, country, conditions: given, isAlsoFound, idOrder }: AccountPayments) =>
  (db: Kysely<ClinicDatabase>, _dialect: 'sqlite3', dbHelpers: DbHelpers, filterText = '') => {
    const search = { organizationId, country, typed: filterText, listed: given, isAlsoFound };
    const found = findTransactions(db, search);
    const order = sql`paid desc, payment, id ${sql.raw(idOrder)}`;
    const complete = (ids: Parameters<typeof completedTransactions>[3]) =>
      withTreatment(completedTransactions(db, dbHelpers, true, ids));
    const listOf = (conditions: readonly Condition[], skipped = 0): ListQuery<AccountPaymentQueryRow> => {
      const placed = sql`placed as materialized (select *, row_number() over (order by ${order}) as place from (
        select id, ${PAID} as paid, ${PAYMENT} as payment from transactions where ${sql.join(conditions, sql` and `)}))`;
      const tables = sql`with ${sql.join([...found.tables, placed])}`;
      const idsWhere = (isShown: RawBuilder<unknown>) =>
        db
          .selectFrom(
            sql<{ id: string; place: number }>`(${tables} select id, place from placed
              where place > ${skipped} and ${isShown})`.as('paid'),
          )
          .select('paid.id')
          .orderBy('paid.place');
      return {
        ...completedList(idsWhere(sql`true`), complete),
        limit: (count) =>
          completedList(
            idsWhere(sql`(place <= ${skipped + count} or (payment > ''
              and (paid, payment) = (select paid, payment from placed where place = ${skipped + count})))`),
            complete,
          ),
        offset: (count) => listOf(conditions, count),
        where: (condition) => listOf([...conditions, condition]),
        between: ({ after, upTo }) =>
          listOf([
            ...conditions,
            ...(after ? [isBehind(after, idOrder)] : []),
            ...(upTo ? [sql<boolean>`not ${isBehind(upTo, idOrder)}`] : []),
          ]),
      };
    };
    return ofCalledFirst(listOf([...given, ...found.conditions]), search);
  };
