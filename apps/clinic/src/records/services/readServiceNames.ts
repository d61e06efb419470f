import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { translatedNameExpr, treatmentTypesOfClinic } from './treatmentTypeNames';

/** The names of services in a clinic; unnamed ones are left out. */
export const readServiceNames = async (
  db: Kysely<ClinicDatabase>,
  ids: readonly string[],
  organizationId: string,
): Promise<string[]> => {
  const services = await treatmentTypesOfClinic(db, organizationId)
    .where('treatment_types.id', 'in', ids)
    .select(translatedNameExpr().as('name'))
    .execute();
  return services.flatMap(({ name }) => name ?? []);
};
