import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, type RawBuilder, sql } from 'kysely';
import type { DbHelpers } from '../../../../library/data/dbHelpers';
import { completedList } from '../../../../library/lists/paging/completedList';
import type { ListQuery } from '../../../../library/lists/paging/ListQuery';
import { completedTransactions } from '../../../../records/ledger/list/completedTransactions';
import { findTransactions } from '../../../../records/ledger/list/findTransactions';

type Condition = RawBuilder<boolean>;

/** Some of the clinic's `transactions`: what it paid to one lab or member. */
export type AccountPayments = {
  organizationId: string;
  conditions: readonly Condition[];
  /** What a word finds beside patients, services and notes. */
  isAlsoFound?: (word: string) => readonly Condition[];
  /** Of payments made at the same time. */
  idOrder: 'asc' | 'desc';
};

const withTreatment = (rows: ReturnType<typeof completedTransactions>) =>
  rows.select([
    'treatments.amount as treatment_amount',
    'treatments.assigned_organization_member_profit_share as treatment_profit_share',
  ]);
export type AccountPaymentQueryRow = Awaited<ReturnType<ReturnType<typeof withTreatment>['execute']>>[number];

/** The payments of an account, the latest first and what is only due last; the rows of one payment lie side by side. */
export const createBuildAccountPaymentsQuery =
  (account: AccountPayments) =>
  (db: Kysely<ClinicDatabase>, _dialect: 'sqlite3', dbHelpers: DbHelpers, filterText = '') => {
    const found = findTransactions(db, account.organizationId, filterText, account.isAlsoFound);
    const given = found.tables.length > 0 ? sql`with ${sql.join(found.tables)}` : sql``;
    const listOf = (conditions: readonly Condition[]): ListQuery<AccountPaymentQueryRow> => {
      const ids = db
        .selectFrom(
          sql<Pick<AccountPaymentQueryRow, 'id' | 'paid_at' | 'payment_group_id'>>`(${given}
            select id, paid_at, payment_group_id from transactions where ${sql.join(conditions, sql` and `)})`.as(
            'paid',
          ),
        )
        .select('paid.id')
        .orderBy('paid.paid_at', 'desc')
        .orderBy('paid.payment_group_id')
        .orderBy('paid.id', account.idOrder);
      return {
        ...completedList(ids, (shown) => withTreatment(completedTransactions(db, dbHelpers, true, shown))),
        where: (condition) => listOf([...conditions, condition]),
      };
    };
    return listOf([...account.conditions, ...found.conditions]);
  };
