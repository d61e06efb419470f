import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, type RawBuilder, sql } from 'kysely';
import { arabicLikeContains } from '#/library/data/search/arabicLikeContains';
import { completedList } from '#/library/lists/paging/completedList';
import { memberCommissions, SETTLED_TOLERANCE } from '#/records/money/memberShare/memberCommissionSql';
import { treatmentServiceNameExpr } from '#/records/services/treatmentTypeNames';
import { treatmentToothIdsExpr } from '#/records/treatments/treatmentToothIdsExpr';

type Options = {
  /** The member to be paid. */
  memberId: string;
  /** Whether the member earns by the whole price, also by what the patient has not paid yet. */
  includeUnrealized: boolean;
  /** Only treatments in this currency. */
  currency?: string | null;
  /** A further condition on `treatments`. */
  where?: RawBuilder<boolean>;
  /** Always listed, even if it is now a colleague's treatment. */
  keptTreatmentId?: string | null;
  /** Columns of `treatments`. Rows that are equal in them come newest first. */
  orderBy?: readonly RawBuilder<unknown>[];
  filterText?: string;
};

/** The treatments for which the clinic still owes a member something, each with the amount. */
export const findPayableShares = (
  db: Kysely<ClinicDatabase>,
  {
    memberId,
    includeUnrealized,
    currency,
    where = sql`true`,
    keptTreatmentId = null,
    orderBy = [],
    filterText = '',
  }: Options,
) => {
  const inCurrency = currency ? sql`and treatments.currency = ${currency}` : sql``;
  const isTheirs = sql<boolean>`treatments.assigned_organization_member_id = ${memberId} ${inCurrency} and ${where}`;
  const isAsked = keptTreatmentId ? sql<boolean>`(${isTheirs} or treatments.id = ${keptTreatmentId})` : isTheirs;
  const commissionsOf = (treatments: RawBuilder<boolean>) =>
    memberCommissions(db, treatments, { includeUnrealized, payeeMemberId: memberId }).as('commission');
  // Rounded, because in floating point 100 - 99.99 is more than a cent.
  const remaining = sql<number>`round(commission.member_share - commission.paid_to_member, 6)`;
  const name = treatmentServiceNameExpr();
  const patient = sql`coalesce(patient_profiles.first_name, '') || ' ' || coalesce(patient_profiles.last_name, '')`;

  let ids = db
    .selectFrom(commissionsOf(isAsked))
    .innerJoin('treatments', 'treatments.id', 'commission.treatment_id')
    .innerJoin('patient_profiles', 'patient_profiles.id', 'treatments.patient_profile_id')
    .where(sql<boolean>`(${remaining} > ${SETTLED_TOLERANCE} or treatments.id is ${keptTreatmentId})`)
    .select('treatments.id');
  if (filterText) ids = ids.where(arabicLikeContains(sql`coalesce(${name}, '') || ' ' || ${patient}`, filterText));
  for (const order of orderBy) ids = ids.orderBy(order);
  ids = ids.orderBy('treatments.created_at', 'desc').orderBy('treatments.id');

  return completedList(ids, (shown) =>
    db
      .with(
        (table) => table('found').materialized(),
        () => db.selectFrom(shown.as('shown')).select(['shown.id', sql<number>`row_number() over ()`.as('place')]),
      )
      .selectFrom('found')
      .innerJoin(commissionsOf(sql`treatments.id in (select id from found)`), 'commission.treatment_id', 'found.id')
      .innerJoin('treatments', 'treatments.id', 'found.id')
      .innerJoin('patient_profiles', 'patient_profiles.id', 'treatments.patient_profile_id')
      .select([
        'treatments.id',
        'treatments.id as key',
        'treatments.amount',
        'treatments.currency',
        'treatments.created_at',
        'treatments.starts_at',
        'treatments.notes',
        'treatments.patient_profile_id',
        'treatments.assigned_organization_member_id',
        'treatments.assigned_organization_member_profit_share',
        'treatments.assigned_organization_member_expense_share',
        'patient_profiles.first_name as patient_first_name',
        'patient_profiles.last_name as patient_last_name',
        name.as('treatment_type_name'),
        treatmentToothIdsExpr().as('tooth_ids_array'),
        'commission.member_share as progress_total',
        'commission.paid_to_member as progress_paid',
        remaining.as('remaining_amount'),
      ])
      .orderBy('found.place'),
  );
};
