import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { LEAST_AMOUNT, PATIENT_PAYMENT_KINDS } from '@quorvelane/domain/transactionKinds';
import { type Kysely, sql } from 'kysely';
import { among } from '#/library/data/among';
import type { DbHelpers } from '#/library/data/dbHelpers';
import { arabicLikeContains } from '#/library/data/search/arabicLikeContains';
import { treatmentServiceNameExpr } from '#/records/services/treatmentTypeNames';
import { readsBill, type TreatmentViewer } from '#/records/treatments/list/treatmentRows';
import { treatmentToothIdsExpr } from '#/records/treatments/treatmentToothIdsExpr';

export type PayableTreatmentsSort = 'treatments.created_at' | 'remaining_amount';

/**
 * The treatments of a patient for which something is left to pay, and `treatmentId` in any case. A subquery sums the
 * payments of each treatment: a grouped join would read all payments of the clinic. With a `viewer`, treatments whose
 * bill they may not read are left out, since what is left of those is unknown to them.
 */
export const createBuildPayableTreatmentsQuery =
  (
    organizationId: string,
    currency: string | null | undefined,
    patientProfileId: string | null | undefined,
    treatmentId?: string | null,
    sortBy: PayableTreatmentsSort = 'treatments.created_at',
    preferredCurrency?: string | null,
    viewer?: TreatmentViewer,
  ) =>
  (db: Kysely<ClinicDatabase>, _dialect: 'sqlite3', _dbHelpers: DbHelpers, filterText = '') => {
    const left = sql<number>`coalesce(treatments.amount, 0) - coalesce((
      select sum(payment.amount) from transactions as payment
      where payment.treatment_id = treatments.id and payment.kind in ${among(PATIENT_PAYMENT_KINDS)}
        and payment.paid_at is not null and +payment.organization_id = ${organizationId}), 0)`;
    const name = treatmentServiceNameExpr();

    let treatments = db
      .selectFrom('treatments')
      .innerJoin('patient_profiles', 'patient_profiles.id', 'treatments.patient_profile_id')
      .where('treatments.patient_profile_id', '=', patientProfileId ?? null)
      // When the user switches to another clinic, a patient of the former one may still be on screen.
      .where('patient_profiles.organization_id', '=', organizationId)
      .select([
        'treatments.id',
        'treatments.amount',
        'treatments.currency',
        'treatments.created_at',
        'treatments.notes',
        'treatments.patient_profile_id',
        'treatments.assigned_organization_member_id',
        left.as('left_amount'),
        name.as('treatment_type_name'),
        treatmentToothIdsExpr().as('tooth_ids_array'),
      ]);
    if (currency) treatments = treatments.where('treatments.currency', '=', currency);
    if (filterText) treatments = treatments.where(arabicLikeContains(name, filterText));
    if (viewer) treatments = treatments.where(sql<boolean>`${readsBill(viewer)}`);

    let payable = db
      .selectFrom(treatments.as('treatment'))
      .where((row) =>
        row.or([row('left_amount', '>=', LEAST_AMOUNT), ...(treatmentId ? [row('id', '=', treatmentId)] : [])]),
      )
      .select([
        'id',
        'id as key',
        'amount',
        'currency',
        'created_at',
        'notes',
        'patient_profile_id',
        'assigned_organization_member_id',
        sql<number>`case when abs(left_amount) < ${sql.lit(LEAST_AMOUNT)} then 0 else left_amount end`.as(
          'remaining_amount',
        ),
        'treatment_type_name',
        'tooth_ids_array',
      ]);
    if (preferredCurrency) payable = payable.orderBy(sql`currency is ${preferredCurrency}`, 'desc');
    if (sortBy === 'remaining_amount') payable = payable.orderBy('left_amount');
    return payable.orderBy('created_at', 'desc').orderBy('id');
  };
