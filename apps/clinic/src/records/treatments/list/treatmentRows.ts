import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import type { DbHelpers } from '#/library/data/dbHelpers';
import { remainingAmountSql } from '#/records/money/treatmentPaymentSql';
import type { ReadableBills } from '#/records/patients/list/createBuildQuery';
import { treatmentServiceNameExpr } from '#/records/services/treatmentTypeNames';
import type { ToothNumberingSystem } from '#/records/teeth/toothIds';
import { treatmentToothIdsExpr } from '../treatmentToothIdsExpr';
import { treatmentLabels } from './treatmentLists';

/** What a treatment list shows to the user. */
export type TreatmentViewer = {
  /** For whose treatments the user can read all payments, which the remaining amount depends on. */
  bills: ReadableBills;
  /** For whose treatments the user can read price and shares. */
  prices: Omit<ReadableBills, 'memberId'>;
  /** The numbering system in which teeth are searched for. */
  toothNumbering: ToothNumberingSystem;
};

type PriceColumn = 'amount' | 'currency' | `assigned_organization_member_${'profit' | 'expense'}_share`;

const isReadable = ({ memberId, own, others }: ReadableBills) => sql<number>`(case
  when treatments.assigned_organization_member_id = ${memberId} then ${sql.lit(own)} else ${sql.lit(others)} end)`;

/** Whether the user can read a treatment's whole bill: its price and all payments. */
export const readsBill = ({ bills, prices }: TreatmentViewer) =>
  isReadable({ ...bills, own: bills.own && prices.own, others: bills.others && prices.others });

export const doctorName = (column: 'first_name' | 'last_name') => sql<
  string | null
>`(select ${sql.ref(column)} from user_profiles
  where user_id = (select user_id from user_organization_associations
    where id = treatments.assigned_organization_member_id))`;

/** Treatments with all that a row shows. Prices that the user may not see are null. */
export const treatmentRows = (db: Kysely<ClinicDatabase>, viewer: TreatmentViewer, dbHelpers: DbHelpers) => {
  const readsPrice = isReadable({ ...viewer.bills, ...viewer.prices });
  const priced = <Column extends PriceColumn>(column: Column) => {
    const stored = sql.ref(`treatments.${column}`);
    return sql<ClinicDatabase['treatments'][Column]>`case when ${readsPrice} then ${stored} end`.as(column);
  };
  return db
    .selectFrom('treatments')
    .innerJoin('patient_profiles', 'patient_profiles.id', 'treatments.patient_profile_id')
    .select((row) => {
      const { labels, label_ids } = treatmentLabels(row, dbHelpers);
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
        sql<number | null>`case when ${readsBill(viewer)} then ${remainingAmountSql} end`.as('remaining_amount'),
        treatmentServiceNameExpr().as('treatment_type_name'),
        doctorName('first_name').as('assigned_organization_member_user_first_name'),
        doctorName('last_name').as('assigned_organization_member_user_last_name'),
        labels.as('labels'),
        label_ids.as('label_ids'),
        treatmentToothIdsExpr().as('tooth_ids'),
      ];
    });
};
