import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import { watchesTables } from '#/library/data/LiveQuery';
import { labWorkItems } from '#/records/labs/labAccount/labWorkItems';
import type { LabWorkItemsFilters } from '#/records/labs/labAccount/labWorkItemsFilters';
import { labPaidPerItem } from '#/records/money/labPaidPerItem';

/** For how many pieces of work a lab was paid too much, and how much, by currency. */
export const createBuildLabOverpaidSummaryQuery =
  (labId: string, filters: LabWorkItemsFilters) => (db: Kysely<ClinicDatabase>) =>
    watchesTables(
      labWorkItems(db, labId, { ...filters, paymentStatuses: ['overpaid'] })
        .select(({ fn }) => [
          'lab_work_items.currency',
          fn.countAll<number>().as('count'),
          sql<number>`sum(${labPaidPerItem()} - coalesce(lab_work_items.amount, 0))`.as('overpaid'),
        ])
        .groupBy('lab_work_items.currency')
        .orderBy('lab_work_items.currency'),
      ['lab_work_items', 'treatments', 'transactions', 'transaction_other_currency_amounts'],
    );
