import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { PATIENT_PAYMENT_KINDS, type TransactionKind } from '@quorvelane/domain/transactionKinds';
import { type Kysely, type RawBuilder, sql } from 'kysely';
import { among } from '#/library/data/among';
import { amountInCurrencySql } from './convertedAmountSql';

const amountAsPricedSql = (row: 'transactions' | 'payment') => sql<number | null>`case
  when coalesce(${sql.ref(`${row}.currency`)}, '') = '' or coalesce(treatments.currency, '') = ''
  then ${sql.ref(`${row}.amount`)} else ${amountInCurrencySql(row, sql.ref('treatments.currency'))} end`;

/** The amount of a row `payment` in the currency of its row of `treatments`; null if it is not recorded. */
export const countedAmountSql = amountAsPricedSql('payment');
/** Whether a row `payment` was paid by the patient. */
export const isCountedSql = sql<boolean>`payment.paid_at is not null and payment.kind in ${among(PATIENT_PAYMENT_KINDS)}`;

export type PaidOptions = {
  /** The currency of all sums; without it, each is in its treatment's own. */
  convertTo?: string;
  /** Only payments from this instant on, and before the other. */
  paidFrom?: string | null;
  paidBefore?: string | null;
  /** A further condition on the rows `payment`. */
  where?: RawBuilder<boolean>;
};

/** The sum paid for a row of `treatments`, for the given kinds of transactions. */
export const paidForTreatmentSql = (
  kinds: readonly TransactionKind[],
  { convertTo, paidFrom, paidBefore, where }: PaidOptions = {},
): RawBuilder<number> => {
  const amount = convertTo === undefined ? countedAmountSql : amountInCurrencySql('payment', sql.val(convertTo));
  const conditions = [
    sql`payment.treatment_id = treatments.id and payment.paid_at is not null and payment.kind in ${among(kinds)}`,
    ...(paidFrom ? [sql`payment.paid_at >= ${paidFrom}`] : []),
    ...(paidBefore ? [sql`payment.paid_at < ${paidBefore}`] : []),
    ...(where ? [where] : []),
  ];
  return sql`coalesce((select sum(${amount}) from transactions as payment where ${sql.join(conditions, sql` and `)}), 0)`;
};

/**
 * The remaining amount of a row of `treatments`, in its currency; negative if it is overpaid. Null without a price and
 * payments. If the price was removed after a payment, the whole payment counts as overpaid.
 */
export const remainingAmountSql = sql<number | null>`nullif(
  coalesce(treatments.amount, 0) - ${paidForTreatmentSql(PATIENT_PAYMENT_KINDS)}, case when treatments.amount is null then 0 end)`;

/** What is promised for a row of `treatments` after the row of `transactions`, which is a promise, too. */
const promisedLaterSql = sql<number>`coalesce((select sum(${countedAmountSql}) from transactions as payment
  where payment.treatment_id = treatments.id and payment.kind in ${among(PATIENT_PAYMENT_KINDS)}
    and payment.paid_at is null and payment.amount > 0
    and (coalesce(payment.due_at, ''), payment.id) > (coalesce(transactions.due_at, ''), transactions.id)), 0)`;

/**
 * What is still asked for of a row of `transactions` that a patient has promised to pay, in its currency; null for other
 * rows. Together, the promises for a treatment ask for no more than is left of it. So what was paid counts first for
 * what nobody has promised, then for the promise that is due first. Less than `LEAST_AMOUNT` is nothing.
 *
 * Without a price, or where the member may not see it, nobody can tell what is left: then all of it is asked for.
 */
export const askedAmountSql = sql<number | null>`(case when transactions.paid_at is null and transactions.amount > 0
  and transactions.kind in ${among(PATIENT_PAYMENT_KINDS)} then max(0, min(transactions.amount, coalesce((
    select (${remainingAmountSql} - ${promisedLaterSql}) * (transactions.amount / ${amountAsPricedSql('transactions')})
    from treatments where treatments.id = transactions.treatment_id and treatments.amount is not null
  ), transactions.amount))) end)`;

/** One treatment's price and remaining amount. */
export const createBuildTreatmentPaymentStateQuery = (treatmentId: string) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('treatments')
    .where('treatments.id', '=', treatmentId)
    .select(['treatments.amount', 'treatments.currency', remainingAmountSql.as('remaining_amount')]);
