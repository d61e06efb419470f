import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { saveDefaultWalletName } from './defaultWalletNames';
import { cleanWalletName } from './walletNames';

/** A wallet as it is named: without an id it is the one that its currency has by itself. */
export type NamedWallet = { walletId: string | null; currency: string; name: string | null };

type Naming = { organizationId: string; wallet: Pick<NamedWallet, 'walletId' | 'currency'>; name: string };

export const saveWalletName = async (
  db: Kysely<ClinicDatabase>,
  { organizationId, wallet: { walletId, currency }, name: typed }: Naming,
): Promise<void> => {
  const name = cleanWalletName(typed);
  if (!walletId) return saveDefaultWalletName(db, { organizationId, currency, name });
  await db
    .updateTable('wallets')
    .set({ name, updated_at: new Date().toISOString() })
    .where('id', '=', walletId)
    .execute();
};
