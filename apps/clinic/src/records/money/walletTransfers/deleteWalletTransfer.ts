/*
 * Removes a transfer in one database transaction: the ids of its rows are read first, passed to
 * the shared deletion, and the payment group goes last. If a step fails, nothing is deleted.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { deleteTransactions } from '../deleteTransactions';

/** Deletes both rows of a transfer, their amounts in other currencies, and their payment group. */
export const deleteWalletTransfer = async (
  db: Kysely<ClinicDatabase>,
  { transferGroupId, organizationId }: { transferGroupId: string; organizationId: string },
): Promise<void> => {
  await db.transaction().execute(async (tx) => {
    const legs = await tx
      .selectFrom('transactions')
      .where('organization_id', '=', organizationId)
      .where('transfer_group_id', '=', transferGroupId)
      .select('id')
      .execute();
    await deleteTransactions(
      tx,
      legs.map(({ id }) => id),
    );
    // `submitWalletTransfer` gives the payment group the same id as the transfer. The condition on
    // `kind` leaves a group of another kind alone.
    await tx
      .deleteFrom('payment_groups')
      .where('id', '=', transferGroupId)
      .where('kind', '=', 'wallet_transfer')
      .execute();
  });
};
