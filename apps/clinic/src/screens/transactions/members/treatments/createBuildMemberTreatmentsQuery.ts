/*
 * Builds the paged query for a member's treatments, in two stages. The first finds and orders the
 * matching ids; the second works out shares, payouts and names for the ids being shown. A search
 * narrows the ids and also moves some matches to the front. The row type is derived from the
 * query, so a column added here reaches the list items without a second declaration.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import type { RowOf } from '#/library/data/LiveQuery';
import { completedList } from '#/library/lists/paging/completedList';
import { exactFirst } from '#/library/lists/paging/exactFirst';
import { memberCommissions } from '#/records/money/memberShare/memberCommissionSql';
import { namesakeNumberExpr } from '#/records/patients/namesakes/namesakeSql';
import { patientsCalled } from '#/records/patients/patientsLike';
import { treatmentServiceNameExpr } from '#/records/services/treatmentTypeNames';
import { type TreatmentSearch, treatmentSearchPredicate } from '#/records/treatments/list/treatmentSearchPredicate';
import { treatmentToothIdsExpr } from '#/records/treatments/treatmentToothIdsExpr';
import { isMemberTreatment, type MemberTreatmentsOptions, memberTreatments } from './memberTreatments';
import { treatmentAnchorDate } from './memberTreatmentsFilterConditions';

export type MemberTreatmentRow = RowOf<typeof createBuildMemberTreatmentsQuery>;

/** The tables that the list depends on, whatever its filters. */
export const MEMBER_TREATMENTS_TABLES = [
  'treatments',
  'transactions',
  'transaction_other_currency_amounts',
  'patient_profiles',
  'treatment_tooth_associations',
  'treatment_type_organization_customizations',
] as const;

/** A member's treatments, the latest first, each with what the member earned by it and was paid of that. */
export const createBuildMemberTreatmentsQuery =
  (options: MemberTreatmentsOptions, search: Omit<TreatmentSearch, 'isOfOneDoctor'>) =>
  (db: Kysely<ClinicDatabase>) => {
    const { memberId, includeUnrealized, filters } = options;
    // Empty when there is nothing to search for; then no condition is added below and the order
    // stays purely by date.
    const found = treatmentSearchPredicate(db, { ...search, isOfOneDoctor: true });
    // First the ids alone: money is added up only for the rows of a page, unless a filter needs it.
    const theirs = filters.paymentStatuses?.length
      ? memberTreatments(db, options).select('treatments.id')
      : db.selectFrom('treatments').where(isMemberTreatment(options)).select('treatments.id');
    // The id settles the order of treatments with the same date, so that a row cannot appear on
    // two pages or on none.
    const ids = (found ? theirs.where(found) : theirs)
      .orderBy(treatmentAnchorDate, 'desc')
      .orderBy('treatments.id', 'desc');

    // The order is repeated because `in` does not keep the order of the ids. Treatments without a
    // patient record stay in the list thanks to the left join. `remaining` is rounded to cents, so
    // that a tiny rest from floating-point sums does not make a settled share look unpaid: 40 - 45
    // gives -5, and 40 - 40 gives 0.
    const list = completedList(ids, (shown) =>
      db
        .selectFrom(
          memberCommissions(db, sql`treatments.id in ${shown}`, { includeUnrealized, payeeMemberId: memberId }).as(
            'commission',
          ),
        )
        .innerJoin('treatments', 'treatments.id', 'commission.treatment_id')
        .leftJoin('patient_profiles', 'patient_profiles.id', 'treatments.patient_profile_id')
        .select([
          'treatments.id',
          'treatments.patient_profile_id',
          'treatments.treatment_type_id',
          'treatments.amount',
          'treatments.currency',
          'treatments.starts_at',
          'treatments.ends_at',
          'treatments.notes',
          'treatments.assigned_organization_member_id',
          'treatments.assigned_organization_member_profit_share',
          'treatments.assigned_organization_member_expense_share',
          'patient_profiles.first_name as patient_first_name',
          'patient_profiles.last_name as patient_last_name',
          'patient_profiles.archived_at as patient_archived_at',
          namesakeNumberExpr.as('patient_number'),
          treatmentServiceNameExpr().as('treatment_type_name'),
          treatmentToothIdsExpr().as('tooth_ids_array'),
          'commission.paid_by_patient',
          'commission.expenses as paid_expenses',
          'commission.member_share',
          'commission.paid_to_member',
          // Below 0 when the member was paid more than the share.
          sql<number>`round(commission.member_share - commission.paid_to_member, 2)`.as('remaining'),
          treatmentAnchorDate.as('anchor_date'),
        ])
        .orderBy('anchor_date', 'desc')
        .orderBy('treatments.id', 'desc'),
    );
    // Marks the treatments whose patient is matched by `patientsCalled`, as opposed to those found
    // in some other way. It takes effect only during a search, where it decides which rows
    // `exactFirst` puts ahead.
    const isOfCalled = sql<boolean>`treatments.patient_profile_id in ${patientsCalled(search.searchText, search.country)}`;
    return found ? exactFirst(list, isOfCalled) : list;
  };
