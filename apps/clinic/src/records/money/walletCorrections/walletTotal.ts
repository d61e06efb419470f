/*
 * Reads what one wallet holds now, by narrowing the totals query to a single wallet and currency.
 * `readWalletTotal` first settles whether deposited credits count for this clinic, since that
 * decides which kinds the total adds up.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import {
  createBuildWalletIncludeCreditsQuery,
  parseStoredIncludeCredits,
  resolveIncludeCredits,
} from '../walletTotals/walletCredits';
import { createBuildWalletTotalsByWalletQuery } from '../walletTotals/walletTotalsQueries';

export type Wallet = {
  organizationId: string;
  currency: string;
  /** Null for the currency's default wallet. */
  walletId: string | null;
};

export const createBuildWalletTotalQuery = (
  { organizationId, currency, walletId }: Wallet,
  includeCredits: boolean,
) => {
  // A null `walletId` still filters, for default wallets; undefined would count all wallets.
  const build = createBuildWalletTotalsByWalletQuery(organizationId, null, { includeCredits, walletId });
  // Default wallets of different currencies share the null id, so only the currency tells them
  // apart.
  return (db: Kysely<ClinicDatabase>) =>
    db.selectFrom(build(db).as('wallet')).where('currency', '=', currency).select('total');
};

/** Reads one wallet's current total. */
export const readWalletTotal = async (db: Kysely<ClinicDatabase>, wallet: Wallet): Promise<number> => {
  const clinic = await createBuildWalletIncludeCreditsQuery(wallet.organizationId)(db).executeTakeFirst();
  const isIncluded = resolveIncludeCredits(
    parseStoredIncludeCredits(clinic?.wallet_include_credits),
    clinic?.created_at ?? null,
  );
  const row = await createBuildWalletTotalQuery(wallet, isIncluded)(db).executeTakeFirst();
  // A wallet without counted transactions yields no row, which means 0.
  return row?.total ?? 0;
};
