/*
 * Writes a treatment and then a payment that points to it by `treatment_id`, and returns the
 * treatment's row as it was inserted.
 */
import type { ClinicDatabase, StoredRow } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

/** The treatment "crown" of the patient "samer", in dollars, and one payment for it. */
export const addPaidTreatment = async (db: Kysely<ClinicDatabase>, price: number | null, paid: number) => {
  const treatment = { id: 'crown', patient_profile_id: 'samer', amount: price, currency: 'USD' };
  await db
    .insertInto('treatments')
    .values(treatment as StoredRow<'treatments'>)
    .execute();
  // Both ids are fixed, so a second call would write the same two again.
  const payment = { id: 'paid', treatment_id: 'crown', amount: paid, currency: 'USD', paid_at: '2026-03-01' };
  await db
    .insertInto('transactions')
    .values({ ...payment, kind: 'paid_by_patient_to_organization' } as StoredRow<'transactions'>)
    .execute();
  return treatment;
};
