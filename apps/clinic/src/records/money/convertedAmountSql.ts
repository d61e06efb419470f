import { LEGACY_SYP, LEGACY_SYP_PER_REDENOMINATED_SYP, REDENOMINATED_SYP } from '@quorvelane/domain/currencies';
import { type RawBuilder, sql } from 'kysely';

/** The tables that hold prices and payments in the clinic's other currencies. */
export const CONVERSIONS = {
  transactions: { table: 'transaction_other_currency_amounts', key: 'transaction_id' },
  treatments: { table: 'treatment_other_currency_amounts', key: 'treatment_id' },
  lab_work_items: { table: 'lab_work_item_other_currency_amounts', key: 'lab_work_item_id' },
} as const;

const latestAmountSql = (
  { table, key }: (typeof CONVERSIONS)[keyof typeof CONVERSIONS],
  id: string,
  currency: RawBuilder<unknown>,
): RawBuilder<number | null> =>
  sql`(select converted.amount from ${sql.table(table)} as converted
    where converted.${sql.ref(key)} = ${sql.ref(id)} and converted.currency = ${currency}
    order by converted.updated_at desc, converted.amount desc limit 1)`;

/** The latest recorded amount of a transaction in another currency; null if there is none. */
export const latestConversionAmountSql = (transactionId: string, currency: RawBuilder<unknown>) =>
  latestAmountSql(CONVERSIONS.transactions, transactionId, currency);

/**
 * The amount of a transaction or treatment in the given currency; null if none was recorded. The old and the new Syrian
 * pound are converted without a record, because their ratio is fixed.
 */
export const amountInCurrencySql = (
  row: 'transactions' | 'payment' | 'treatments',
  currency: RawBuilder<unknown>,
): RawBuilder<number | null> => {
  const conversions = CONVERSIONS[row === 'treatments' ? 'treatments' : 'transactions'];
  const [own, amount] = [sql.ref(`${row}.currency`), sql.ref(`${row}.amount`)];
  const [old, renewed, ratio] = [LEGACY_SYP, REDENOMINATED_SYP, LEGACY_SYP_PER_REDENOMINATED_SYP].map(sql.lit);
  return sql`(case when ${own} = ${currency} then ${amount}
    else coalesce(${latestAmountSql(conversions, `${row}.id`, currency)}, case
      when ${own} = ${old} and ${currency} = ${renewed} then ${amount} / ${ratio}
      when ${own} = ${renewed} and ${currency} = ${old} then ${amount} * ${ratio} end) end)`;
};

/** The currency in which lists show a transaction: the one that was paid, if that amount is recorded. */
export const transactionDisplayCurrencySql: RawBuilder<string | null> = sql`(case
  when ${latestConversionAmountSql('transactions.id', sql.ref('transactions.preferred_display_currency'))} is not null
  then ${sql.ref('transactions.preferred_display_currency')} else ${sql.ref('transactions.currency')} end)`;
