/*
 * Reads transactions with the names and details that lists show beside them, and turns the raw
 * rows into `TransactionListRow`. The other tables are left-joined or asked by subqueries, so a
 * transaction without a patient, treatment or payee still yields its row, with nulls in those
 * columns. The patient is the transaction's own or, failing that, its treatment's. The query sets
 * no order and no filter; `completedTransactions` adds both by joining ids. SQLite has no array
 * type, so teeth and currency amounts arrive as JSON text, which `decodeTransactionRow` parses
 * after the query.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { LEAST_AMOUNT } from '@quorvelane/domain/transactionKinds';
import { type ExpressionBuilder, type Kysely, sql } from 'kysely';
import { type DbHelpers, parseJsonArray } from '#/library/data/dbHelpers';
import { askedAmountSql } from '#/records/money/treatmentPaymentSql';
import { namesakeNumberExpr } from '#/records/patients/namesakes/namesakeSql';
import { treatmentServiceNameExpr } from '#/records/services/treatmentTypeNames';
import { treatmentToothIdsExpr } from '#/records/treatments/treatmentToothIdsExpr';
import { PAYMENT_GROUP_LIST_COLUMNS, paymentGroupRowCountSql } from '../ledgerSql';
import type { TransactionListRow } from './TransactionListRow';

/**
 * `member` is the alias of a join, not a table, so `creator` and `payee` must keep these names in
 * `transactionRows`. The result is null if the member is missing or has no profile.
 */
const nameOf = (member: 'creator' | 'payee', column: 'first_name' | 'last_name') =>
  sql<string | null>`(select ${sql.ref(column)} from user_profiles where user_id = ${sql.ref(`${member}.user_id`)})`;

/**
 * One entry for each currency, the one updated last: of 1 pound from Monday and 230,000 from
 * Tuesday, only 230,000 is left. `amountAsPaid` relies on this, as it takes the first entry in the
 * entered currency. A second aggregate such as `min` would leave it open which row `amount` comes
 * from.
 */
const latestCurrencyAmounts = (row: ExpressionBuilder<ClinicDatabase, 'transactions'>, { jsonArrayFrom }: DbHelpers) =>
  jsonArrayFrom(
    row
      .selectFrom('transaction_other_currency_amounts as other')
      .whereRef('other.transaction_id', '=', 'transactions.id')
      // SQLite takes the other columns from the row that has the maximum.
      .select(['other.currency', 'other.amount', sql`max(other.updated_at)`.as('updated_at')])
      .groupBy('other.currency'),
  ).$castTo<string | null>();

/** `transactions` with all columns that lists show. */
export const transactionRows = (db: Kysely<ClinicDatabase>, dbHelpers: DbHelpers, withCurrencyAmounts: boolean) =>
  db
    .selectFrom('transactions')
    .leftJoin('payment_groups', 'payment_groups.id', 'transactions.payment_group_id')
    .leftJoin('treatments', 'treatments.id', 'transactions.treatment_id')
    .leftJoin('patient_profiles', (join) =>
      join.on(
        sql`patient_profiles.id = coalesce(transactions.patient_profile_id, treatments.patient_profile_id)` as never,
      ),
    )
    .leftJoin('user_organization_associations as creator', 'creator.id', 'transactions.created_by_member_id')
    .leftJoin('user_organization_associations as payee', 'payee.id', 'transactions.payee_organization_association_id')
    .leftJoin('lab_work_items', 'lab_work_items.id', 'transactions.lab_work_item_id')
    .select(PAYMENT_GROUP_LIST_COLUMNS)
    .select((row) => [
      'transactions.id',
      'transactions.kind',
      'transactions.amount',
      'transactions.currency',
      'transactions.preferred_display_currency',
      'transactions.paid_at',
      'transactions.due_at',
      askedAmountSql.as('asked_amount'),
      'transactions.created_at',
      'transactions.notes',
      'transactions.treatment_id',
      'transactions.lab_work_item_id',
      'transactions.expense_category_id',
      'transactions.payee_organization_association_id',
      'transactions.transfer_group_id',
      'transactions.wallet_id',
      'transactions.created_by_member_id',
      paymentGroupRowCountSql.as('group_row_count'),
      sql<string | null>`coalesce(transactions.patient_profile_id, treatments.patient_profile_id)`.as(
        'patient_profile_id',
      ),
      'patient_profiles.first_name as patient_first_name',
      'patient_profiles.last_name as patient_last_name',
      'patient_profiles.archived_at as patient_archived_at',
      namesakeNumberExpr.as('patient_number'),
      'treatments.assigned_organization_member_id',
      treatmentServiceNameExpr().as('treatment_type_name'),
      treatmentToothIdsExpr('transactions.treatment_id').as('tooth_ids_array'),
      sql<string | null>`(select name from wallets where id = transactions.wallet_id)`.as('wallet_name'),
      sql<string | null>`(select name from expense_categories where id = transactions.expense_category_id)`.as(
        'expense_category_name',
      ),
      'creator.user_id as created_by_user_id',
      nameOf('creator', 'first_name').as('created_by_first_name'),
      nameOf('creator', 'last_name').as('created_by_last_name'),
      nameOf('payee', 'first_name').as('organization_member_first_name'),
      nameOf('payee', 'last_name').as('organization_member_last_name'),
      'payee.roles as organization_member_roles',
      sql<string | null>`(select name from labs where id = lab_work_items.lab_id)`.as('lab_payee_name'),
      'lab_work_items.name as lab_work_item_name',
      (withCurrencyAmounts ? latestCurrencyAmounts(row, dbHelpers) : sql<string | null>`null`).as(
        'other_currency_amounts',
      ),
    ]);

/**
 * Derived from the query, so that a column selected there appears here without a second list to
 * maintain.
 */
export type TransactionQueryRow = Awaited<ReturnType<ReturnType<typeof transactionRows>['execute']>>[number];

export const decodeTransactionRow = (row: TransactionQueryRow): TransactionListRow => {
  // The null check comes first because JavaScript compares null as 0. An amount below the least
  // one sets `is_void_promise` and is cleared, so later code meets either null or at least
  // `LEAST_AMOUNT`.
  const isVoid = row.asked_amount !== null && row.asked_amount < LEAST_AMOUNT;
  // The spread comes first, so that the decoded fields replace the raw ones of the same name.
  return {
    ...row,
    asked_amount: isVoid ? null : row.asked_amount,
    is_void_promise: isVoid,
    tooth_ids_array: parseJsonArray(row.tooth_ids_array),
    other_currency_amounts: parseJsonArray(row.other_currency_amounts),
  };
};
