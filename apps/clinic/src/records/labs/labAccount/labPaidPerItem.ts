import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { ORG_EXPENSE_KINDS } from '@quorvelane/domain/transactionKinds';
import { type Kysely, sql } from 'kysely';
import { among } from '../../../library/data/among';
import { amountInCurrencySql } from '../../money/convertedAmountSql';

/** What the lab got for a row of `lab_work_items`, in the currency of its cost. */
export const paidToLabSql = sql<number>`coalesce((
  select sum(${amountInCurrencySql('payment', sql.ref('lab_work_items.currency'))}) from transactions as payment
  where payment.lab_work_item_id = lab_work_items.id and payment.paid_at is not null
    and payment.kind in ${among(ORG_EXPENSE_KINDS)}), 0)`;

/**
 * What a lab got for each piece of its work, also where that is nothing. Added up once, however often it is asked for.
 *
 *     db.selectFrom(labPaidPerItem(db, labId).as('lab_paid_per_item'))
 *       .innerJoin('lab_work_items', 'lab_work_items.id', 'lab_paid_per_item.lab_work_item_id')
 *       .innerJoin('treatments', 'treatments.id', 'lab_work_items.treatment_id')
 */
export const labPaidPerItem = (db: Kysely<ClinicDatabase>, labId: string) =>
  db
    .with(
      (table) => table('paid_items').materialized(),
      () =>
        db
          .selectFrom('lab_work_items')
          .where('lab_work_items.lab_id', '=', labId)
          .select(['lab_work_items.id as lab_work_item_id', paidToLabSql.as('paid')]),
    )
    .selectFrom('paid_items')
    .select(['lab_work_item_id', 'paid']);
