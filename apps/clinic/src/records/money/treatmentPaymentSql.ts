import { PATIENT_PAYMENT_KINDS } from '@quorvelane/domain/transactionKinds';
import { type RawBuilder, sql } from 'kysely';
import { among } from '../../library/data/among';

/** What a money row was last converted into; null where it never was into that currency. */
export const latestConversionAmountSql = (transactionId: string, currency: string): RawBuilder<number | null> =>
  sql`(select converted.amount from transaction_other_currency_amounts as converted
    where converted.transaction_id = ${sql.ref(transactionId)} and converted.currency = ${sql.ref(currency)}
    order by converted.updated_at desc, converted.amount desc limit 1)`;

/** What is left to pay for a row of `treatments`, in its currency: below 0 when too much was paid, null without a price. */
export const remainingAmountSql: RawBuilder<number | null> = sql`(treatments.amount - coalesce((
  select sum(case
    when payment.currency = treatments.currency or coalesce(payment.currency, '') = '' or coalesce(treatments.currency, '') = ''
    then payment.amount
    else ${latestConversionAmountSql('payment.id', 'treatments.currency')} end)
  from transactions as payment
  where payment.treatment_id = treatments.id and payment.paid_at is not null
    and payment.kind in ${among(PATIENT_PAYMENT_KINDS)}), 0))`;
