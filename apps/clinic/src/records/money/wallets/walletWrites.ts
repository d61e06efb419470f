import type { ClinicDatabase, StoredRow } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { type ColumnValues, type EditedColumns, storedColumns } from '#/library/data/storedColumns';
import { createId } from '#/utils/createId';
import { saveDefaultWalletName } from './defaultWalletNames';
import { cleanWalletName } from './walletNames';

type Db = Kysely<ClinicDatabase>;

const asItIs = (text: string) => text;

/** What the form edits of a wallet. */
export const WALLET_COLUMNS = {
  name: cleanWalletName,
  currency: asItIs,
  kind: asItIs,
} satisfies EditedColumns<'wallets'>;
export type WalletValues = Required<ColumnValues<typeof WALLET_COLUMNS>>;

const change = (db: Db, walletId: string, values: Partial<StoredRow<'wallets'>>) =>
  db
    .updateTable('wallets')
    .set({ ...values, updated_at: new Date().toISOString() })
    .where('id', '=', walletId)
    .execute();

/** A wallet as it is named: without an id it is the one that its currency has by itself. */
export type NamedWallet = { walletId: string | null; currency: string; name: string | null };

type Naming = { organizationId: string; wallet: Pick<NamedWallet, 'walletId' | 'currency'>; name: string };

export const saveWalletName = async (
  db: Db,
  { organizationId, wallet: { walletId, currency }, name }: Naming,
): Promise<void> => {
  if (walletId) await updateWallet(db, walletId, { name });
  else await saveDefaultWalletName(db, { organizationId, currency, name: cleanWalletName(name) });
};

/** Another name or kind for a wallet. Its currency stays: it is that of the money in it. */
export const updateWallet = async (
  db: Db,
  walletId: string,
  values: Partial<Omit<WalletValues, 'currency'>>,
): Promise<void> => {
  await change(db, walletId, storedColumns(WALLET_COLUMNS, values));
};

type NewWallet = WalletValues & { organizationId: string; createdByMemberId: string | null };

/** Adds a wallet after all others of the clinic. */
export const addWallet = async (db: Db, { organizationId, createdByMemberId, ...values }: NewWallet): Promise<void> => {
  const now = new Date().toISOString();
  await db.transaction().execute(async (tx) => {
    const last = await tx
      .selectFrom('wallets')
      .where('organization_id', '=', organizationId)
      .select((row) => row.fn.max('sort_order').as('sort_order'))
      .executeTakeFirst();
    await tx
      .insertInto('wallets')
      .values({
        id: createId(),
        organization_id: organizationId,
        ...storedColumns(WALLET_COLUMNS, values),
        sort_order: Math.max(0, Number(last?.sort_order) || 0) + 1,
        archived_at: null,
        created_by_member_id: createdByMemberId,
        created_at: now,
        updated_at: now,
      })
      .execute();
  });
};

/** An archived wallet is offered no more; its money stays where it is. */
export const setWalletArchived = async (db: Db, walletId: string, isArchived: boolean): Promise<void> => {
  await change(db, walletId, { archived_at: isArchived ? new Date().toISOString() : null });
};

/** Its money returns to the wallet that the currency has by itself; the server does the same with what arrives later. */
export const deleteWallet = (db: Db, walletId: string): Promise<void> =>
  db.transaction().execute(async (tx) => {
    await tx.updateTable('transactions').set({ wallet_id: null }).where('wallet_id', '=', walletId).execute();
    await tx.deleteFrom('wallets').where('id', '=', walletId).execute();
    // Else they would show it once more, without its name.
    await tx.deleteFrom('known_wallet_totals').execute();
  });
