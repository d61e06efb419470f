/*
 * Loads the rows of transfers with their wallet names and pairs them in memory, so that one row
 * leads to the other side. The left join keeps a row that has no matching wallet; its
 * `wallet_name` is null.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

/** The rows of the given transfers that are on this device: normally two each. */
export const createBuildTransferLegsQuery = (transferGroupIds: readonly string[]) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('transactions as leg')
    .leftJoin('wallets', 'wallets.id', 'leg.wallet_id')
    .where('leg.transfer_group_id', 'in', transferGroupIds)
    .select([
      'leg.id',
      'leg.transfer_group_id',
      'leg.wallet_id',
      'wallets.name as wallet_name',
      'leg.currency',
      'leg.amount',
    ]);

/**
 * Derived from the query, so a change to its selected columns carries over here.
 */
type TransferLeg = Awaited<ReturnType<ReturnType<ReturnType<typeof createBuildTransferLegsQuery>>['execute']>>[number];

/** The other side of each row of a transfer, by the row's id. */
export const transferCounterpartsByLegId = (legs: readonly TransferLeg[]): ReadonlyMap<string, TransferLeg> => {
  const transfers = new Map<string, TransferLeg[]>();
  // Sorts a copy, since the input is read-only. Ordering by id makes the pairing independent of
  // the order in which rows arrive.
  for (const leg of [...legs].sort((one, other) => (one.id < other.id ? -1 : 1))) {
    if (!leg.transfer_group_id) continue;
    const transfer = transfers.get(leg.transfer_group_id);
    if (transfer) transfer.push(leg);
    else transfers.set(leg.transfer_group_id, [leg]);
  }
  return new Map(
    [...transfers.values()].flatMap((transfer) =>
      transfer.flatMap(({ id }): [string, TransferLeg][] => {
        // Rows a and b point to each other. A lone row gets no entry, and of three rows, c would
        // point to a.
        const counterpart = transfer.find((leg) => leg.id !== id);
        return counterpart ? [[id, counterpart]] : [];
      }),
    ),
  );
};
