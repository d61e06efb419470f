import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { ORG_EXPENSE_KINDS } from '@quorvelane/domain/transactionKinds';
import { type Kysely, sql } from 'kysely';
import { amountInCurrencySql } from '../money/convertedAmountSql';

/** All money rows that name the item, also what is not paid yet. */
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

/** What the lab was paid for the item, in a currency: as its account counts it. */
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
