/*
 * Building happens in two steps: the outer call fixes the patient, organization and viewer, and
 * the returned function takes the database and the typed text. The same builder can thus serve
 * both a searchable list and the lookup of a single selected row.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import type { DbHelpers } from '#/library/data/dbHelpers';
import { arabicLikeContains } from '#/library/data/search/arabicLikeContains';
import { treatmentServiceNameExpr } from '#/records/services/treatmentTypeNames';
import { type TreatmentViewer, treatmentRows } from '../list/treatmentRows';

/** One patient's treatments for a picker, newest first; null without a patient. */
export const createBuildTreatmentsListQuery =
  (patientId: string | null | undefined, organizationId: string, viewer: TreatmentViewer) =>
  (db: Kysely<ClinicDatabase>, _dialect: 'sqlite3', dbHelpers: DbHelpers, typed = '') => {
    // An empty id counts as no patient too, so callers must handle null before they add
    // conditions.
    if (!patientId) return null;
    // The organization condition relies on `treatmentRows` bringing in `patient_profiles`.
    const treatments = treatmentRows(db, viewer, dbHelpers)
      .select(['treatments.id as key', 'treatments.created_at', 'treatments.patient_profile_id'])
      .where('treatments.patient_profile_id', '=', patientId)
      .where('patient_profiles.organization_id', '=', organizationId)
      .orderBy('treatments.created_at', 'desc');
    // Without typed text no name condition is added, so treatments without a service name stay
    // listed.
    return typed ? treatments.where(arabicLikeContains(treatmentServiceNameExpr(), typed)) : treatments;
  };
