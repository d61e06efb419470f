import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { ORG_EXPENSE_KINDS } from '@quorvelane/domain/transactionKinds';
import { type Kysely, sql } from 'kysely';
import { amountInCurrencySql } from '../money/convertedAmountSql';

/** The number of transactions for the item, unpaid ones included. */
export const countLabWorkItemTransactions = async (
  db: Kysely<ClinicDatabase>,
  labWorkItemId: string,
): Promise<number> => {
  const found = await db
    .selectFrom('transactions')
    .select(({ fn }) => fn.countAll<number>().as('count'))
    .where('lab_work_item_id', '=', labWorkItemId)
    .executeTakeFirst();
  return found?.count ?? 0;
};

/** What the lab was paid for the item in one currency, computed as in the lab's account. */
export const sumLabWorkItemPayments = async (
  db: Kysely<ClinicDatabase>,
  labWorkItemId: string,
  currency: string,
): Promise<number> => {
  const found = await db
    .selectFrom('transactions')
    .select(sql<number | null>`round(sum(${amountInCurrencySql('transactions', sql.val(currency))}), 4)`.as('paid'))
    .where('lab_work_item_id', '=', labWorkItemId)
    .where('kind', 'in', ORG_EXPENSE_KINDS)
    .where('paid_at', 'is not', null)
    .executeTakeFirst();
  return found?.paid ?? 0;
};
