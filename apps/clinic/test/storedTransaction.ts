import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

/** A money row with what was handed over for it. */
export const storedTransaction = async (db: Kysely<ClinicDatabase>, id: string) => ({
  ...(await db.selectFrom('transactions').selectAll().where('id', '=', id).executeTakeFirstOrThrow()),
  entered: await db
    .selectFrom('transaction_other_currency_amounts')
    .select(['currency', 'amount'])
    .where('transaction_id', '=', id)
    .execute(),
});
