import { PATIENT_CREDIT_DEPOSIT_KINDS, PATIENT_CREDIT_WITHDRAWAL_KINDS } from '@quorvelane/domain/transactionKinds';
import { type RawBuilder, sql } from 'kysely';
import { among } from '#/library/data/among';

const isAppliedElsewhere = sql`transactions.kind in ${among(PATIENT_CREDIT_WITHDRAWAL_KINDS)} and transactions.preferred_display_currency is not null`;

/** The currency of the credit that a row adds or uses. */
export const creditEffectiveCurrencySql: RawBuilder<string> = sql`(case when ${isAppliedElsewhere}
  then transactions.preferred_display_currency else transactions.currency end)`;

/** The amount that a row adds to the patient's credit; negative where it uses credit. */
export const creditSignedAmountSql: RawBuilder<number> = sql`(case
  when transactions.kind in ${among(PATIENT_CREDIT_DEPOSIT_KINDS)} then transactions.amount
  when ${isAppliedElsewhere} then -coalesce(
    (select toca.amount from transaction_other_currency_amounts as toca
      where toca.transaction_id = transactions.id and toca.currency = transactions.preferred_display_currency
      order by toca.updated_at desc, toca.id limit 1),
    transactions.amount)
  else -transactions.amount end)`;
