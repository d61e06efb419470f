import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

/** The currency in which a treatment is priced; undefined if the treatment is not on this device. */
export const readTreatmentCurrency = async (db: Kysely<ClinicDatabase>, treatmentId: string | null | undefined) => {
  if (!treatmentId) return undefined;
  const treatment = db.selectFrom('treatments').select('currency').where('id', '=', treatmentId);
  return (await treatment.executeTakeFirst())?.currency;
};
