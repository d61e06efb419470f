import { ORG_EXPENSE_KINDS } from '@quorvelane/domain/transactionKinds';
import { type RawBuilder, sql } from 'kysely';
import { among } from '#/library/data/among';
import { amountInCurrencySql } from './convertedAmountSql';
import type { PaidOptions } from './treatmentPaymentSql';

/**
 * What the lab was paid for a row of `lab_work_items`, in the currency of its cost. Rounded, because sums of cents have
 * floating-point errors.
 */
export const labPaidPerItem = ({
  paidFrom,
  paidBefore,
}: Pick<PaidOptions, 'paidFrom' | 'paidBefore'> = {}): RawBuilder<number> => {
  const conditions = [
    sql`payment.lab_work_item_id = lab_work_items.id and payment.paid_at is not null
      and payment.kind in ${among(ORG_EXPENSE_KINDS)}`,
    ...(paidFrom ? [sql`payment.paid_at >= ${paidFrom}`] : []),
    ...(paidBefore ? [sql`payment.paid_at < ${paidBefore}`] : []),
  ];
  return sql`round(coalesce((select sum(${amountInCurrencySql('payment', sql.ref('lab_work_items.currency'))})
    from transactions as payment where ${sql.join(conditions, sql` and `)}), 0), 4)`;
};
