import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { ORG_EXPENSE_KINDS } from '@quorvelane/domain/transactionKinds';
import type { Kysely } from 'kysely';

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

/** What the lab was paid for the item in a currency. */
export const sumLabWorkItemPayments = async (
  db: Kysely<ClinicDatabase>,
  labWorkItemId: string,
  currency: string,
): Promise<number> => {
  const found = await db
    .selectFrom('transactions')
    .select(({ fn }) => fn.sum<number | null>('amount').as('paid'))
    .where('lab_work_item_id', '=', labWorkItemId)
    .where('kind', 'in', ORG_EXPENSE_KINDS)
    .where('paid_at', 'is not', null)
    .where('currency', '=', currency as never)
    .executeTakeFirst();
  return found?.paid ?? 0;
};
