import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { treatmentTypeCustomizationRows, treatmentTypeTranslationsByType } from '../treatmentTypeNames';
import { visibleTreatmentTypesWhere } from './visibleTreatmentTypesWhere';

/** The services that a clinic sees, each once, with the clinic's own values and the translated name. */
export const clinicServices = (db: Kysely<ClinicDatabase>, organizationId: string, showPublic: boolean) =>
  db
    .selectFrom('treatment_types')
    .leftJoin(treatmentTypeCustomizationRows(db, organizationId), (join) =>
      join.onRef('treatment_type_organization_customizations.treatment_type_id', '=', 'treatment_types.id'),
    )
    .leftJoin(treatmentTypeTranslationsByType(db, { withDetails: true }), (join) =>
      join.onRef('treatment_types_translations.treatment_type_id', '=', 'treatment_types.id'),
    )
    .where(
      visibleTreatmentTypesWhere({
        organizationId,
        showPublic,
        customizationIdColumn: 'treatment_type_organization_customizations.id',
      }),
    );
