import { type RawBuilder, sql } from 'kysely';

/** The currency in which a row of `transactions` was handed over, if that amount is known; else the one it is kept in. */
export const transactionDisplayCurrencySql: RawBuilder<string> = sql`(case
  when exists (select 1 from transaction_other_currency_amounts as entered
    where entered.transaction_id = transactions.id and entered.currency = transactions.preferred_display_currency
      and entered.amount is not null)
  then transactions.preferred_display_currency else transactions.currency end)`;
