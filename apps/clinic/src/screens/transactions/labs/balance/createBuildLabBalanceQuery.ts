import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import { allHold } from '#/library/data/allHold';
import { watchesTables } from '#/library/data/LiveQuery';
import { labWorkItems } from '#/records/labs/labAccount/labWorkItems';
import { labWorkItemChargeDateSql } from '#/records/money/chargeDateSql';
import { labPaidPerItem } from '#/records/money/labPaidPerItem';
import type { PaidBasis } from '#/screens/transactions/accounts/balance/usePaidBasis';
import { dayRangeBounds } from '#/utils/dayRange';
import type { LabBalanceScope } from '../labPage';

/** `total_…` counts everything up to the end of the chosen period, `period_…` only what lies within it. */
export type LabBalanceRow = {
  currency: string;
  total_cost: number;
  total_paid: number;
  period_cost: number;
  period_paid: number;
};

const isPaidFor = sql<boolean>`exists (select 1 from transactions as payment
  where payment.lab_work_item_id = lab_work_items.id and payment.paid_at is not null)`;

/**
 * What a lab's work cost and what was paid for it, by currency. A period leaves out what came after it. Within it, a
 * payment belongs by "paidAt" to the day on which it was paid, by "work" to that on which the work was charged.
 */
export const createBuildLabBalanceQuery = (
  labId: string,
  scope: LabBalanceScope = null,
  basis: PaidBasis = 'paidAt',
) => {
  const { treatmentId = null, dates, ...paidFilters } = scope?.tab === 'transactions' ? scope.filters : {};
  const { start: paidFrom, endExclusive: paidBefore } = dayRangeBounds(dates ?? { from: null, to: null });
  const isCharged = paidBefore ? sql<boolean>`${labWorkItemChargeDateSql} < ${paidBefore}` : null;
  const isChargedWithin = allHold([isCharged, paidFrom ? sql`${labWorkItemChargeDateSql} >= ${paidFrom}` : null]);
  // Above payments that aren't filtered by date, only work counts for which something was paid.
  const isListed = scope?.tab !== 'transactions' || paidFrom || paidBefore ? isCharged : isPaidFor;
  const paidWithin =
    basis === 'work'
      ? sql<number>`case when ${isChargedWithin} then ${labPaidPerItem()} else 0 end`
      : labPaidPerItem({ paidFrom, paidBefore });

  return (db: Kysely<ClinicDatabase>) => {
    const items = labWorkItems(db, labId, scope?.tab === 'work-items' ? scope.filters : paidFilters)
      .where(allHold([isListed, treatmentId ? sql`treatments.id = ${treatmentId}` : null]))
      .where('lab_work_items.currency', 'is not', null)
      .select([
        sql<string>`lab_work_items.currency`.as('currency'),
        sql<number>`coalesce(lab_work_items.amount, 0)`.as('cost'),
        labPaidPerItem({ paidBefore }).as('paid'),
        isChargedWithin.as('is_charged_within'),
        paidWithin.as('paid_within'),
      ]);
    return watchesTables(
      db
        .selectFrom(items.as('item'))
        .select([
          'currency',
          sql<number>`sum(cost)`.as('total_cost'),
          sql<number>`sum(paid)`.as('total_paid'),
          sql<number>`sum(cost * is_charged_within)`.as('period_cost'),
          sql<number>`sum(paid_within)`.as('period_paid'),
        ])
        .groupBy('currency')
        .orderBy('currency'),
      ['lab_work_items', 'treatments', 'transactions', 'transaction_other_currency_amounts'],
    );
  };
};
