import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { walletCurrencyOf } from '@quorvelane/domain/transactionKinds';
import type { Kysely } from 'kysely';
import { walletIdForKey } from './walletKeys';

type Written = {
  /** The wallet selected in the form; undefined if it has no wallet field. */
  walletKey: string | null | undefined;
  /** The currency in which the wallet will hold the row's money. */
  walletCurrency: string;
  /** The row that is being changed; undefined for a new one. */
  transactionId?: string | null;
};

/**
 * The `wallet_id` to store: null for the currency's default wallet, undefined to leave what is stored. No wallet ever
 * holds money of another currency.
 */
export const resolveWalletIdForWrite = async (
  db: Kysely<ClinicDatabase>,
  { walletKey, walletCurrency, transactionId }: Written,
): Promise<string | null | undefined> => {
  const stored = transactionId
    ? await db
        .selectFrom('transactions')
        .where('id', '=', transactionId)
        .select(['wallet_id', 'currency', 'kind', 'preferred_display_currency'])
        .executeTakeFirst()
    : undefined;
  const kept = !stored || walletCurrencyOf(stored) === walletCurrency ? undefined : null;
  if (walletKey === undefined) return stored?.wallet_id ? kept : undefined;

  const walletId = walletKey && walletIdForKey(walletKey);
  if (!walletId) return null;
  const wallet = await db.selectFrom('wallets').where('id', '=', walletId).select('currency').executeTakeFirst();
  if (wallet) return wallet.currency === walletCurrency ? walletId : null;
  // The wallet has not been synced to this device yet. A row that is already in it stays there.
  return stored?.wallet_id === walletId ? kept : null;
};
