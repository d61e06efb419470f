import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import { labPaidPerItem } from '#/records/money/labPaidPerItem';
import { labWorkItems } from './labWorkItems';

/** What the clinic still owes a lab, by currency; below 0 where too much was paid. */
export const createBuildLabLeftQuery = (labId: string) => (db: Kysely<ClinicDatabase>) =>
  labWorkItems(db, labId)
    .where('lab_work_items.currency', 'is not', null)
    .groupBy('lab_work_items.currency')
    .orderBy('lab_work_items.currency')
    .select([
      sql<string>`lab_work_items.currency`.as('currency'),
      sql<number>`sum(coalesce(lab_work_items.amount, 0) - ${labPaidPerItem()})`.as('left'),
    ]);
