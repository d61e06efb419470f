/*
 * Builds the joined base query of treatments, patients, services and service names, to which
 * callers add their own columns and conditions.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import {
  treatmentTypeCustomizationsByOrg,
  treatmentTypeTranslationsOwnAndGlobal,
} from '../../services/treatmentTypeNames';

/** Treatments with what `translatedNameExpr` needs, by the clinic of the patient; also those without a service. */
export const treatmentsWithService = (db: Kysely<ClinicDatabase>) => {
  // Both come with the aliases that the joins below refer to, 'own_translation' and
  // 'treatment_types_translations'.
  const { own, global } = treatmentTypeTranslationsOwnAndGlobal(db);
  // The patient is joined first because the clinic's id is taken from there. Own translations and
  // customizations must match that clinic as well as the service, or another clinic's names could
  // appear and repeat the treatment.
  return db
    .selectFrom('treatments')
    .innerJoin('patient_profiles', 'patient_profiles.id', 'treatments.patient_profile_id')
    .leftJoin('treatment_types', 'treatment_types.id', 'treatments.treatment_type_id')
    .leftJoin(own, (join) =>
      join
        .onRef('own_translation.treatment_type_id', '=', 'treatment_types.id')
        .onRef('own_translation.organization_id', '=', 'patient_profiles.organization_id'),
    )
    .leftJoin(global, 'treatment_types_translations.treatment_type_id', 'treatment_types.id')
    .leftJoin(treatmentTypeCustomizationsByOrg(db), (join) =>
      join
        .onRef('treatment_type_organization_customizations.treatment_type_id', '=', 'treatment_types.id')
        .onRef('treatment_type_organization_customizations.organization_id', '=', 'patient_profiles.organization_id'),
    );
};
