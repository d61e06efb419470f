/*
 * Builds the read of a single treatment by its id, joined with its service, patient and doctor.
 * The outer function takes the ids and the inner one the database with its helpers, so nothing is
 * read until the caller executes the returned query. Labels, teeth and prices in other currencies
 * come from subqueries that give JSON text, so several of them do not multiply the row, and the
 * reader has to parse them.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import type { DbHelpers } from '#/library/data/dbHelpers';
import {
  treatmentTypeCustomizationsByOrg,
  treatmentTypeNameExpr,
  treatmentTypeTranslationsByType,
} from '#/records/services/treatmentTypeNames';
import { treatmentToothIdsExpr } from '../treatmentToothIdsExpr';
import { latestOtherCurrencyAmounts, treatmentLabels } from './treatmentLists';

/** One treatment with all that its page shows above the tabs, if its patient is of the given clinic. */
export const createBuildTreatmentForLayoutQuery =
  (treatmentId: string, organizationId?: string | null) =>
  (db: Kysely<ClinicDatabase>, _dialect: 'sqlite3', dbHelpers: DbHelpers) => {
    // The service is an inner join, so a treatment without one gives no row at all. Patient and
    // doctor are left joins: if they are missing, their columns are null and the treatment is
    // still found.
    const query = db
      .selectFrom('treatments')
      .innerJoin('treatment_types', 'treatment_types.id', 'treatments.treatment_type_id')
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
      .leftJoin('patient_profiles', 'patient_profiles.id', 'treatments.patient_profile_id')
      .leftJoin('user_organization_associations as doctor', 'doctor.id', 'treatments.assigned_organization_member_id')
      .leftJoin('user_profiles', 'user_profiles.user_id', 'doctor.user_id')
      .where('treatments.id', '=', treatmentId)
      .select((row) => {
        // Both columns come from one call, as they share the same base subquery, but each needs
        // its own alias in the result.
        const { labels, label_ids } = treatmentLabels(row, dbHelpers);
        return [
          'treatments.id',
          'treatments.notes',
          'treatments.starts_at',
          'treatments.ends_at',
          'treatments.amount',
          'treatments.currency',
          'treatments.treatment_type_id',
          'treatments.assigned_organization_member_id',
          'treatments.assigned_organization_member_profit_share',
          'treatments.assigned_organization_member_expense_share',
          'treatments.patient_profile_id',
          treatmentTypeNameExpr().as('treatment_type_name'),
          'patient_profiles.first_name as patient_first_name',
          'patient_profiles.last_name as patient_last_name',
          'doctor.user_id as assigned_organization_member_user_id',
          'user_profiles.first_name as assigned_organization_member_user_first_name',
          'user_profiles.last_name as assigned_organization_member_user_last_name',
          labels.as('labels'),
          label_ids.as('label_ids_array'),
          treatmentToothIdsExpr().as('tooth_ids_array'),
          latestOtherCurrencyAmounts(row, dbHelpers).as('other_currency_amounts'),
        ];
      });
    // Without a clinic the id alone decides. With one, a treatment whose patient profile is
    // missing is dropped too, as the left join leaves its organization null and null equals
    // nothing.
    return organizationId ? query.where('patient_profiles.organization_id', '=', organizationId) : query;
  };
