import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { type LabWorkItemsFilters, labWorkItemsFilterConditions } from './labWorkItemsFilters';

/**
 * The filtered lab work of a lab, joined with `treatments`; that leaves out work whose treatment was deleted.
 *
 *     labWorkItems(db, labId, filters).select(['lab_work_items.id', labPaidPerItem().as('paid')])
 */
export const labWorkItems = (db: Kysely<ClinicDatabase>, labId: string, filters: LabWorkItemsFilters = {}) => {
  let items = db
    .selectFrom('lab_work_items')
    .innerJoin('treatments', 'treatments.id', 'lab_work_items.treatment_id')
    .where('lab_work_items.lab_id', '=', labId);
  for (const condition of labWorkItemsFilterConditions(filters)) items = items.where(condition);
  return items;
};
