import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import type { RowOf } from '#/library/data/LiveQuery';
import type { createBuildUnknownKindCountsQuery, createBuildWalletTotalsByWalletQuery } from './walletTotalsQueries';

type Db = Kysely<ClinicDatabase>;

export type WalletSums = {
  totalRows: readonly RowOf<typeof createBuildWalletTotalsByWalletQuery>[];
  unknownKindRows: readonly RowOf<typeof createBuildUnknownKindCountsQuery>[];
};
type Asked = { organizationId: string; includeCredits: boolean };

/** The cached totals of a clinic's wallets, if credits were counted in the same way. */
export const createBuildKnownWalletTotalsQuery =
  ({ organizationId, includeCredits }: Asked) =>
  (db: Db) =>
    db
      .selectFrom('known_wallet_totals')
      .where('id', '=', organizationId)
      .where('includes_credits', '=', Number(includeCredits))
      .select('sums');

/** Caches the totals in the user's own database, which is deleted when they sign out. */
export const rememberWalletTotals = (db: Db, { organizationId, includeCredits }: Asked, sums: WalletSums) =>
  db.transaction().execute(async (tx) => {
    await tx.deleteFrom('known_wallet_totals').where('id', '=', organizationId).execute();
    const row = { id: organizationId, includes_credits: Number(includeCredits), sums: JSON.stringify(sums) };
    await tx.insertInto('known_wallet_totals').values(row).execute();
  });

/** Deletes the cached totals, except those of `keptOrganizationId`. */
export const forgetWalletTotals = async (db: Db, keptOrganizationId: string | null): Promise<void> => {
  const forgotten = await db
    .selectFrom('known_wallet_totals')
    .where('id', '!=', keptOrganizationId ?? '')
    .select('id')
    .execute();
  const ids = forgotten.map(({ id }) => id);
  // Usually there is nothing to delete, so the write is skipped.
  if (ids.length > 0) await db.deleteFrom('known_wallet_totals').where('id', 'in', ids).execute();
};
