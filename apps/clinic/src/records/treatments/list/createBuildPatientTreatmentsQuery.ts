import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import { among } from '#/library/data/among';
import { anyHolds } from '#/library/data/anyHolds';
import type { DbHelpers } from '#/library/data/dbHelpers';
import { rememberBuilders } from '#/library/data/rememberBuilders';
import { arabicLikeContains } from '#/library/data/search/arabicLikeContains';
import { searchWords } from '#/library/data/search/searchWords';
import { treatmentServiceNameExpr } from '#/records/services/treatmentTypeNames';
import { toothIdsMatchingWord } from '#/records/teeth/toothNumbers';
import { exclusiveEndOfLocalDate } from '#/utils/exclusiveEndOfLocalDate';
import { NOW, treatmentStatusesPredicate } from '../status/treatmentStatus';
import { type PatientTreatmentsFilters, paymentStatusPredicate } from './patientTreatmentsFilters';
import { doctorName, readsBill, type TreatmentViewer, treatmentRows } from './treatmentRows';

/** The text in which a search looks for words. */
const writtenText = sql`coalesce(${treatmentServiceNameExpr()}, '') || ' ' || coalesce(treatments.notes, '')
  || ' ' || coalesce(${doctorName('first_name')}, '') || ' ' || coalesce(${doctorName('last_name')}, '')
  || ' ' || coalesce((select group_concat(label, ' ') from treatment_labels where id in (
    select treatment_label_id from treatment_label_associations where treatment_id = treatments.id)), '')`;

/**
 * A patient's treatments, latest first, with all that a row shows. Prices that the user may not see are null, and
 * payment filters do not match them.
 */
export const createBuildPatientTreatmentsQuery = rememberBuilders(
  (patientId: string, filters: PatientTreatmentsFilters, searchText: string, viewer: TreatmentViewer) =>
    (db: Kysely<ClinicDatabase>, _dialect: 'sqlite3', dbHelpers: DbHelpers) => {
      const { statuses, treatmentTypeIds, startDate, endDate, paymentStatuses, doctorIds, labelIds } = filters;
      let query = treatmentRows(db, viewer, dbHelpers)
        .where('treatments.patient_profile_id', '=', patientId)
        // Planned treatments have no start, and are ordered by when they were added.
        .orderBy(sql`coalesce(treatments.starts_at, treatments.created_at)`, 'desc')
        .orderBy('treatments.id');

      // The unary plus keeps SQLite from using the index of doctors or services, which may lead to half of the clinic's
      // treatments.
      if (statuses) query = query.where(treatmentStatusesPredicate(statuses, NOW));
      if (treatmentTypeIds)
        query = query.where(sql<boolean>`+treatments.treatment_type_id in (${sql.join(treatmentTypeIds)})`);
      if (startDate) query = query.where('treatments.starts_at', '>=', startDate);
      if (endDate) query = query.where('treatments.starts_at', '<', exclusiveEndOfLocalDate(endDate));
      if (paymentStatuses) {
        query = query
          .where(sql<boolean>`${readsBill(viewer)}`)
          .where(anyHolds(paymentStatuses.map(paymentStatusPredicate)));
      }
      if (doctorIds) {
        query = query.where(anyHolds(doctorIds.map((id) => sql`+treatments.assigned_organization_member_id is ${id}`)));
      }
      if (labelIds) {
        query = query.where(sql<boolean>`exists (select 1 from treatment_label_associations
        where treatment_id = treatments.id and +treatment_label_id in (${sql.join(labelIds)}))`);
      }
      for (const word of searchWords(searchText)) {
        const hasTooth = sql<boolean>`exists (select 1 from treatment_tooth_associations
        where treatment_id = treatments.id and tooth_id in ${among(toothIdsMatchingWord(word, viewer.toothNumbering))})`;
        query = query.where(anyHolds([arabicLikeContains(writtenText, word), hasTooth]));
      }
      return query;
    },
);
