/*
 * Builds, from a set of options, a function that turns a database into the query for lab work with
 * money left to pay. One rounded expression, the amount less what was paid, both filters the rows
 * and is returned as `remaining_amount`, so the two can't disagree: 30 with 12.5 paid gives 17.5.
 * The inner joins drop work without a treatment or patient, and the organization is that of the
 * patient. The preselected row sorts first, then the payment's currency, then age, with the id
 * settling ties.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import { labPaidPerItem } from '#/records/money/labPaidPerItem';
import { SETTLED_TOLERANCE } from '#/records/money/memberShare/memberCommissionSql';
import { treatmentServiceNameExpr } from '#/records/services/treatmentTypeNames';
import { readsBill, type TreatmentViewer } from '#/records/treatments/list/treatmentRows';
import { treatmentToothIdsExpr } from '#/records/treatments/treatmentToothIdsExpr';
import type { PayablesOptions } from '#/screens/transactions/accounts/quickPayment/payables';

/**
 * Without `ids` all owed work is listed, while an empty `ids` matches nothing. Naming an id
 * doesn't lift the other conditions, so settled work stays out. A null `preselectedId` compares
 * the same for each row and leaves the order to the currency and the date.
 */
type Options = PayablesOptions & { labId: string; organizationId: string; viewer: TreatmentViewer };

// Rounded, since in floating point 100 - 99.99 is more than a cent.
const remaining = sql<number>`round(lab_work_items.amount - ${labPaidPerItem()}, 6)`;

/** The work that a lab is still owed for, the oldest first. */
export const createBuildLabPayableItemsQuery =
  ({ labId, organizationId, viewer, currency, preselectedId = null, ids }: Options) =>
  (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('lab_work_items')
      .innerJoin('treatments', 'treatments.id', 'lab_work_items.treatment_id')
      .innerJoin('patient_profiles', 'patient_profiles.id', 'treatments.patient_profile_id')
      .where('lab_work_items.lab_id', '=', labId)
      .where('patient_profiles.organization_id', '=', organizationId)
      .where(sql<boolean>`${readsBill(viewer)}`)
      .where(remaining, '>', SETTLED_TOLERANCE)
      .$if(ids !== undefined, (query) => query.where('lab_work_items.id', 'in', ids ?? []))
      .select([
        'lab_work_items.id',
        'lab_work_items.id as key',
        'lab_work_items.name as treatment_type_name',
        'lab_work_items.amount',
        'lab_work_items.currency',
        'lab_work_items.notes',
        'lab_work_items.created_at',
        'treatments.assigned_organization_member_id',
        'patient_profiles.first_name as patient_first_name',
        'patient_profiles.last_name as patient_last_name',
        // Null where the work is called like the treatment that it is for, as most is.
        sql<string | null>`nullif(${treatmentServiceNameExpr()}, lab_work_items.name)`.as('part_of'),
        treatmentToothIdsExpr().as('tooth_ids_array'),
        remaining.as('remaining_amount'),
      ])
      .orderBy(sql`lab_work_items.id is ${preselectedId}`, 'desc')
      .orderBy(sql`lab_work_items.currency is ${currency}`, 'desc')
      .orderBy('lab_work_items.created_at')
      .orderBy('lab_work_items.id');
