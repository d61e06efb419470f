import { cleanSearchTerm } from '@quorvelane/domain/arabic';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, type RawBuilder, sql } from 'kysely';
import { among } from '../../../library/data/among';
import type { DbHelpers } from '../../../library/data/dbHelpers';
import { arabicLikeContains } from '../../../library/data/search/arabicLikeContains';
import { exclusiveEndOfLocalDate } from '../../../utils/exclusiveEndOfLocalDate';
import { remainingAmountSql } from '../../money/treatmentPaymentSql';
import type { ReadableBills } from '../../patients/list/createBuildQuery';
import { translatedNameExpr } from '../../services/treatmentTypeNames';
import type { ToothNumberingSystem } from '../../teeth/toothIds';
import { toothIdsMatchingWord } from '../../teeth/toothNumbers';
import { treatmentStatusesPredicate } from '../status/treatmentStatus';
import { type PatientTreatmentsFilters, paymentStatusPredicate } from './patientTreatmentsFilters';
import { treatmentLists } from './treatmentLists';
import { treatmentsWithService } from './treatmentsWithService';

/** Who looks at the list. */
export type TreatmentViewer = {
  /** Whose treatments the member reads with all that was paid for them: nobody else can tell what is left. */
  bills: ReadableBills;
  /** Whose price and shares. */
  prices: Omit<ReadableBills, 'memberId'>;
  /** By which numbers the viewer's clinic finds teeth. */
  toothNumbering: ToothNumberingSystem;
};

type PriceColumn = 'amount' | 'currency' | `assigned_organization_member_${'profit' | 'expense'}_share`;

const isReadable = ({ memberId, own, others }: ReadableBills) => sql<number>`(case
  when treatments.assigned_organization_member_id = ${memberId} then ${sql.lit(own)} else ${sql.lit(others)} end)`;

const anyOf = (conditions: readonly RawBuilder<boolean>[]) => sql<boolean>`(${sql.join(conditions, sql` or `)})`;

const doctorName = (column: 'first_name' | 'last_name') => sql<
  string | null
>`(select ${sql.ref(column)} from user_profiles
  where user_id = (select user_id from user_organization_associations
    where id = treatments.assigned_organization_member_id))`;

/** The database's own clock: a question that named the moment would be another one each time it is asked. */
const NOW = sql<string>`strftime('%Y-%m-%dT%H:%M:%fZ', 'now')`;

/** All that one might look for in a treatment. */
const writtenText = sql`coalesce(${translatedNameExpr()}, '') || ' ' || coalesce(treatments.notes, '')
  || ' ' || coalesce(${doctorName('first_name')}, '') || ' ' || coalesce(${doctorName('last_name')}, '')
  || ' ' || coalesce((select group_concat(label, ' ') from treatment_labels where id in (
    select treatment_label_id from treatment_label_associations where treatment_id = treatments.id)), '')`;

/**
 * A patient's treatments, the latest first, with all that a row shows. What the member may not know of a price is null
 * here already, and found by no filter.
 */
export const createBuildPatientTreatmentsQuery =
  (
    patientId: string,
    filters: PatientTreatmentsFilters,
    searchText: string,
    { bills, prices, toothNumbering }: TreatmentViewer,
  ) =>
  (db: Kysely<ClinicDatabase>, _dialect: 'sqlite3', dbHelpers: DbHelpers) => {
    const { statuses, treatmentTypeIds, startDate, endDate, paymentStatuses, doctorIds, labelIds } = filters;
    const readsPrice = isReadable({ ...bills, ...prices });
    const readsBill = isReadable({
      ...bills,
      own: bills.own && prices.own,
      others: bills.others && prices.others,
    });
    const priced = <Column extends PriceColumn>(column: Column) => {
      const stored = sql.ref(`treatments.${column}`);
      return sql<ClinicDatabase['treatments'][Column]>`case when ${readsPrice} then ${stored} end`.as(column);
    };

    let query = treatmentsWithService(db)
      .where('treatments.patient_profile_id', '=', patientId)
      .select((row) => {
        const { labels, label_ids, tooth_ids } = treatmentLists(row, dbHelpers);
        return [
          'treatments.id',
          'treatments.treatment_type_id',
          'treatments.notes',
          'treatments.starts_at',
          'treatments.ends_at',
          'treatments.assigned_organization_member_id',
          priced('amount'),
          priced('currency'),
          priced('assigned_organization_member_profit_share'),
          priced('assigned_organization_member_expense_share'),
          sql<number | null>`case when ${readsBill} then ${remainingAmountSql} end`.as('remaining_amount'),
          translatedNameExpr().as('treatment_type_name'),
          doctorName('first_name').as('assigned_organization_member_user_first_name'),
          doctorName('last_name').as('assigned_organization_member_user_last_name'),
          labels.as('labels'),
          label_ids.as('label_ids'),
          tooth_ids.as('tooth_ids'),
        ];
      })
      // One that is only planned stands where it was entered.
      .orderBy(sql`coalesce(treatments.starts_at, treatments.created_at)`, 'desc')
      .orderBy('treatments.id');

    // A plus keeps the database from reading all treatments of a doctor or a service, which may be half of the clinic's.
    if (statuses) query = query.where(treatmentStatusesPredicate(statuses, NOW));
    if (treatmentTypeIds)
      query = query.where(sql<boolean>`+treatments.treatment_type_id in (${sql.join(treatmentTypeIds)})`);
    if (startDate) query = query.where('treatments.starts_at', '>=', startDate);
    if (endDate) query = query.where('treatments.starts_at', '<', exclusiveEndOfLocalDate(endDate));
    if (paymentStatuses) {
      query = query.where(sql<boolean>`${readsBill}`).where(anyOf(paymentStatuses.map(paymentStatusPredicate)));
    }
    if (doctorIds) {
      query = query.where(anyOf(doctorIds.map((id) => sql`+treatments.assigned_organization_member_id is ${id}`)));
    }
    if (labelIds) {
      query = query.where(sql<boolean>`exists (select 1 from treatment_label_associations
        where treatment_id = treatments.id and +treatment_label_id in (${sql.join(labelIds)}))`);
    }
    for (const word of cleanSearchTerm(searchText).split(' ').filter(Boolean)) {
      const hasTooth = sql<boolean>`exists (select 1 from treatment_tooth_associations
        where treatment_id = treatments.id and tooth_id in ${among(toothIdsMatchingWord(word, toothNumbering))})`;
      query = query.where(anyOf([arabicLikeContains(writtenText, word), hasTooth]));
    }
    return query;
  };
