import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import {
  treatmentTypeCustomizationsByOrg,
  treatmentTypeNameExpr,
  treatmentTypeTranslationsByType,
} from './treatmentTypeNames';

/** What a clinic calls some of its services; one without a name is left out. */
export const readServiceNames = async (
  db: Kysely<ClinicDatabase>,
  ids: readonly string[],
  organizationId: string,
): Promise<string[]> => {
  const services = await db
    .selectFrom('treatment_types')
    .leftJoin(
      treatmentTypeTranslationsByType(db),
      'treatment_types_translations.treatment_type_id',
      'treatment_types.id',
    )
    .leftJoin(
      treatmentTypeCustomizationsByOrg(db, { organizationId }),
      'treatment_type_organization_customizations.treatment_type_id',
      'treatment_types.id',
    )
    .where('treatment_types.id', 'in', ids)
    .select(treatmentTypeNameExpr().as('name'))
    .execute();
  return services.flatMap(({ name }) => name ?? []);
};
