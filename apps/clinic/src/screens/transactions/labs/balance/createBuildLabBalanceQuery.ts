import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { ORG_EXPENSE_KINDS } from '@quorvelane/domain/transactionKinds';
import { type Kysely, sql } from 'kysely';
import { among } from '../../../../library/data/among';
import { watchesTables } from '../../../../library/data/LiveQuery';
import { amountInCurrencySql } from '../../../../records/money/convertedAmountSql';
import type { PaidBasis } from '../../accounts/balance/usePaidBasis';
import type { LabBalanceScope } from '../labPage';

/** Up to the end of a period, and of that what was charged and paid within it. */
export type LabBalanceRow = {
  currency: string;
  total_cost: number;
  total_paid: number;
  period_cost: number;
  period_paid: number;
};

export const createBuildLabBalanceQuery =
  (labId: string, _scope: LabBalanceScope = null, _basis: PaidBasis = 'paidAt') =>
  (db: Kysely<ClinicDatabase>) => {
    const cost = sql<number>`sum(coalesce(lab_work_items.amount, 0))`;
    const paid = sql<number>`sum(coalesce((
      select sum(${amountInCurrencySql('payment', sql.ref('lab_work_items.currency'))}) from transactions as payment
      where payment.lab_work_item_id = lab_work_items.id and payment.paid_at is not null
        and payment.kind in ${among(ORG_EXPENSE_KINDS)}), 0))`;
    return watchesTables(
      db
        .selectFrom('lab_work_items')
        .innerJoin('treatments', 'treatments.id', 'lab_work_items.treatment_id')
        .where('lab_work_items.lab_id', '=', labId)
        .where('lab_work_items.currency', 'is not', null)
        .select([
          sql<string>`lab_work_items.currency`.as('currency'),
          cost.as('total_cost'),
          paid.as('total_paid'),
          cost.as('period_cost'),
          paid.as('period_paid'),
        ])
        .groupBy('lab_work_items.currency')
        .orderBy('lab_work_items.currency'),
      ['lab_work_items', 'treatments', 'transactions', 'transaction_other_currency_amounts'],
    );
  };
