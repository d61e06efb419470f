import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { ORG_EXPENSE_KINDS } from '@quorvelane/domain/transactionKinds';
import { type Kysely, type RawBuilder, sql } from 'kysely';
import { allOf } from '../../../../library/data/allOf';
import { among } from '../../../../library/data/among';
import { watchesTables } from '../../../../library/data/LiveQuery';
import { labPaidPerItem } from '../../../../records/labs/labAccount/labPaidPerItem';
import { labWorkItemsFilterConditions } from '../../../../records/labs/labAccount/labWorkItemsFilters';
import { labWorkItemChargeDateSql } from '../../../../records/money/chargeDateSql';
import { amountInCurrencySql } from '../../../../records/money/convertedAmountSql';
import { dayRangeBounds } from '../../../../utils/dayRange';
import type { PaidBasis } from '../../accounts/balance/usePaidBasis';
import type { LabBalanceScope, LabTransactionsFilters, LabWorkItemsFilters } from '../labPage';

/** Up to the end of a period, and of that what was charged and paid within it. */
export type LabBalanceRow = {
  currency: string;
  total_cost: number;
  total_paid: number;
  period_cost: number;
  period_paid: number;
};

const paid = sql<number>`lab_paid_per_item.paid`;

/** All that was ever ordered, and all that was paid for it. */
const workRows = (db: Kysely<ClinicDatabase>, labId: string, filters: LabWorkItemsFilters) =>
  sql`select lab_work_items.currency, coalesce(lab_work_items.amount, 0) as cost, ${paid} as paid,
      coalesce(lab_work_items.amount, 0) as period_cost, ${paid} as period_paid, 1 as is_in_period
    from ${labPaidPerItem(db, labId)} as lab_paid_per_item
      cross join lab_work_items on lab_work_items.id = lab_paid_per_item.lab_work_item_id
      cross join treatments on treatments.id = lab_work_items.treatment_id
    where ${allOf(labWorkItemsFilterConditions(filters, paid))}`;

/** The payments that a list of them shows, and the work that they pay for or that falls into the same days. */
const paymentRows = (labId: string, { treatmentId, dates, ...filters }: LabTransactionsFilters, basis: PaidBasis) => {
  const { start, endExclusive: end } = dayRangeBounds(dates ?? { from: null, to: null });
  const hasDays = Boolean(start || end);
  const isBefore = (instant: RawBuilder<string>) => (end ? sql<boolean>`(${instant} < ${end})` : sql<boolean>`1`);
  const isWithin = (instant: RawBuilder<string>) =>
    allOf([isBefore(instant), start ? sql`${instant} >= ${start}` : null]);

  const isAsked = allOf([
    sql`lab_work_items.lab_id = ${labId}`,
    ...labWorkItemsFilterConditions(filters, paid),
    treatmentId ? sql`lab_work_items.treatment_id = ${treatmentId}` : null,
  ]);
  const isPayment = sql`payment.lab_work_item_id = lab_work_items.id and payment.paid_at is not null
    and payment.kind in ${among(ORG_EXPENSE_KINDS)}`;
  const paidAt = sql<string>`payment.paid_at`;
  const amount = sql`coalesce(${amountInCurrencySql('payment', sql.ref('lab_work_items.currency'))}, 0)`;
  return sql`select lab_work_items.currency, coalesce(lab_work_items.amount, 0) as cost, 0 as paid,
      coalesce(lab_work_items.amount, 0) * ${isWithin(labWorkItemChargeDateSql)} as period_cost, 0 as period_paid,
      ${isWithin(labWorkItemChargeDateSql)} as is_in_period
    from lab_work_items cross join treatments on treatments.id = lab_work_items.treatment_id
    where ${isAsked} and ${hasDays ? isBefore(labWorkItemChargeDateSql) : sql`exists (select 1 from transactions as payment where ${isPayment})`}
    union all
    select lab_work_items.currency, 0, ${amount} * ${isBefore(paidAt)}, 0,
      ${amount} * ${isWithin(basis === 'work' ? labWorkItemChargeDateSql : paidAt)}, ${isWithin(paidAt)}
    from lab_work_items cross join treatments on treatments.id = lab_work_items.treatment_id
      cross join transactions as payment on ${isPayment}
    where ${isAsked}`;
};

/**
 * What a lab's work cost and what was paid for it, by currency. A period leaves out what came after it. By "paidAt", a
 * payment belongs to the day on which it was paid, by "work" to that on which the work was charged.
 */
export const createBuildLabBalanceQuery =
  (labId: string, scope: LabBalanceScope = null, basis: PaidBasis = 'paidAt') =>
  (db: Kysely<ClinicDatabase>) => {
    const rows =
      scope?.tab === 'transactions'
        ? paymentRows(labId, scope.filters, basis)
        : workRows(db, labId, scope?.filters ?? {});
    return watchesTables(
      db
        .selectFrom(sql<{ currency: string }>`(${rows})`.as('counted'))
        .select([
          'currency',
          sql<number>`sum(cost)`.as('total_cost'),
          sql<number>`sum(paid)`.as('total_paid'),
          sql<number>`sum(period_cost)`.as('period_cost'),
          sql<number>`sum(period_paid)`.as('period_paid'),
        ])
        .where('currency', 'is not', null)
        .groupBy('currency')
        .having(sql<boolean>`max(is_in_period) or sum(cost) <> 0 or sum(paid) <> 0`)
        .orderBy('currency'),
      ['lab_work_items', 'treatments', 'transactions', 'transaction_other_currency_amounts'],
    );
  };
