import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { PATIENT_PAYMENT_KINDS } from '@quorvelane/domain/transactionKinds';
import { type Kysely, type RawBuilder, sql } from 'kysely';
import { among } from '../../library/data/among';
import { amountInCurrencySql } from './convertedAmountSql';

/** What a row `payment` counts for its row of `treatments`, in the treatment's currency; null if it can't be told. */
export const countedAmountSql = sql<number | null>`case
  when coalesce(payment.currency, '') = '' or coalesce(treatments.currency, '') = '' then payment.amount
  else ${amountInCurrencySql('payment', sql.ref('treatments.currency'))} end`;
/** Whether a row `payment` is money that the patient has paid. */
export const isCountedSql = sql<boolean>`payment.paid_at is not null and payment.kind in ${among(PATIENT_PAYMENT_KINDS)}`;

/** Null where there is neither a price nor a payment. Of a price that was removed after a payment, that much is too much. */
const leftAfter = (paid: RawBuilder<number | null>) => sql<number | null>`nullif(
  coalesce(treatments.amount, 0) - coalesce(${paid}, 0), case when treatments.amount is null then 0 end)`;

/** What is left to pay for a row of `treatments`, in its currency: below 0 when too much was paid. */
export const remainingAmountSql = leftAfter(sql`(select sum(${countedAmountSql}) from transactions as payment
  where payment.treatment_id = treatments.id and ${isCountedSql})`);

type Narrowing = { patientId?: string; treatmentId?: string };

/** What was paid for each treatment that has payments, in its currency. */
export const paidPatientPaymentsPerTreatment = (
  db: Kysely<ClinicDatabase>,
  { patientId, treatmentId }: Narrowing = {},
) => {
  let query = db
    .selectFrom('transactions as payment')
    .innerJoin('treatments', 'treatments.id', 'payment.treatment_id')
    .where(isCountedSql)
    .select(['payment.treatment_id', sql<number>`coalesce(sum(${countedAmountSql}), 0)`.as('total_amount')])
    .groupBy('payment.treatment_id');
  if (patientId !== undefined) query = query.where('treatments.patient_profile_id', '=', patientId);
  if (treatmentId !== undefined) query = query.where('payment.treatment_id', '=', treatmentId);
  return query;
};

/** One treatment's price, and what is left of it. */
export const createBuildTreatmentPaymentStateQuery = (treatmentId: string) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('treatments')
    .leftJoin(paidPatientPaymentsPerTreatment(db, { treatmentId }).as('paid'), 'paid.treatment_id', 'treatments.id')
    .where('treatments.id', '=', treatmentId)
    .select([
      'treatments.amount',
      'treatments.currency',
      leftAfter(sql.ref('paid.total_amount')).as('remaining_amount'),
    ]);
