/*
 * Builds the queries that list lab work with its treatment, its lab and what is still owed for it.
 * One inner builder holds the joins, columns and order, and the two exported builders differ only
 * in the column they filter by, so a column added there reaches both lists. Items created at the
 * same moment are ordered by id, which keeps the order stable. The amounts in other currencies
 * come from a correlated subquery as JSON text, `[]` if there are none, which the reader must
 * parse.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import type { DbHelpers } from '#/library/data/dbHelpers';
import type { RowOf } from '#/library/data/LiveQuery';
import { rememberBuilders } from '#/library/data/rememberBuilders';
import { labPaidPerItem } from '#/records/money/labPaidPerItem';

/**
 * A missing cost counts as 0, and the result is negative if more was paid than the item costs: 100
 * - 110 gives -10. The fragment names `lab_work_items` directly, so it works only in a query that
 * selects from that table without an alias.
 */
const remainingAmount = sql<number>`(coalesce(lab_work_items.amount, 0) - ${labPaidPerItem()})`;

/** The inner join leaves out lab work whose treatment was deleted. */
const createBuildLabWorkQuery =
  (column: 'lab_work_items.treatment_id' | 'treatments.patient_profile_id', id: string) =>
  (db: Kysely<ClinicDatabase>, _dialect: 'sqlite3', { jsonArrayFrom }: DbHelpers) =>
    db
      .selectFrom('lab_work_items')
      .innerJoin('treatments', 'treatments.id', 'lab_work_items.treatment_id')
      .leftJoin('labs', 'labs.id', 'lab_work_items.lab_id')
      .where(column, '=', id)
      .select((row) => [
        'lab_work_items.id',
        'lab_work_items.id as key',
        'lab_work_items.treatment_id',
        'lab_work_items.lab_id',
        'lab_work_items.lab_service_id',
        'lab_work_items.name',
        'lab_work_items.status',
        'lab_work_items.notes',
        'lab_work_items.amount as cost_amount',
        'lab_work_items.currency as cost_currency',
        'lab_work_items.sent_to_lab_at',
        'lab_work_items.received_by_lab_at',
        'lab_work_items.completed_at',
        'lab_work_items.created_at',
        'labs.name as lab_name',
        'treatments.assigned_organization_member_id as treatment_assigned_member_id',
        remainingAmount.as('remaining_amount'),
        jsonArrayFrom(
          row
            .selectFrom('lab_work_item_other_currency_amounts as other')
            .whereRef('other.lab_work_item_id', '=', 'lab_work_items.id')
            .select(['other.currency', 'other.amount']),
        )
          .$castTo<string>()
          .as('cost_other_currency_amounts'),
      ])
      .orderBy('lab_work_items.created_at')
      .orderBy('lab_work_items.id');

/** The lab work of a treatment, the oldest first. */
export const createBuildTreatmentLabWorkQuery = (treatmentId: string) =>
  createBuildLabWorkQuery('lab_work_items.treatment_id', treatmentId);

/** The lab work of all treatments of a patient, the oldest first. */
export const createBuildPatientLabWorkQuery = rememberBuilders((patientId: string) =>
  createBuildLabWorkQuery('treatments.patient_profile_id', patientId),
);

/**
 * Taken from the patient query, but it fits rows of the treatment query too, as both share one
 * select list.
 */
export type LabWorkRow = RowOf<typeof createBuildPatientLabWorkQuery>;
