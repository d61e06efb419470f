import { LEGACY_SYP, LEGACY_SYP_PER_REDENOMINATED_SYP, REDENOMINATED_SYP } from '@quorvelane/domain/currencies';
import { PRICED_TABLES, type PricedTable } from '@quorvelane/domain/otherCurrencies';
import { type RawBuilder, sql } from 'kysely';

const latestAmountSql = (table: PricedTable, id: string, currency: RawBuilder<unknown>): RawBuilder<number | null> => {
  const { amounts, key } = PRICED_TABLES[table];
  return sql`(select converted.amount from ${sql.table(amounts)} as converted
    where converted.${sql.ref(key)} = ${sql.ref(id)} and converted.currency = ${currency}
    order by converted.updated_at desc, converted.amount desc limit 1)`;
};

/** The latest recorded amount of a transaction in another currency; null if there is none. */
export const latestConversionAmountSql = (transactionId: string, currency: RawBuilder<unknown>) =>
  latestAmountSql('transactions', transactionId, currency);

/**
 * The amount of a transaction or treatment in the given currency; null if none was recorded. The old and the new Syrian
 * pound are converted without a record, because their ratio is fixed.
 */
export const amountInCurrencySql = (
  row: 'transactions' | 'payment' | 'treatments',
  currency: RawBuilder<unknown>,
): RawBuilder<number | null> => {
  const priced = row === 'treatments' ? 'treatments' : 'transactions';
  const [own, amount] = [sql.ref(`${row}.currency`), sql.ref(`${row}.amount`)];
  const [old, renewed, ratio] = [LEGACY_SYP, REDENOMINATED_SYP, LEGACY_SYP_PER_REDENOMINATED_SYP].map(sql.lit);
  return sql`(case when ${own} = ${currency} then ${amount}
    else coalesce(${latestAmountSql(priced, `${row}.id`, currency)}, case
      when ${own} = ${old} and ${currency} = ${renewed} then ${amount} / ${ratio}
      when ${own} = ${renewed} and ${currency} = ${old} then ${amount} * ${ratio} end) end)`;
};

/** The currency in which lists show a transaction: the one that was paid, if that amount is recorded. */
export const transactionDisplayCurrencySql: RawBuilder<string | null> = sql`(case
  when ${latestConversionAmountSql('transactions.id', sql.ref('transactions.preferred_display_currency'))} is not null
  then ${sql.ref('transactions.preferred_display_currency')} else ${sql.ref('transactions.currency')} end)`;
