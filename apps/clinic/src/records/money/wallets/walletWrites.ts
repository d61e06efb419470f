import type { ClinicDatabase, StoredRow } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { type ColumnValues, type EditedColumns, storedColumns } from '#/library/data/storedColumns';
import { createId } from '#/utils/createId';
import { UserFacingError } from '#/utils/UserFacingError';
import { saveDefaultWalletName } from './defaultWalletNames';
import { cleanWalletName } from './walletNames';

type Db = Kysely<ClinicDatabase>;

const asItIs = (text: string) => text;

/** The columns that the form edits. */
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

/** `walletId: null` is the currency's default wallet. */
export type NamedWallet = { walletId: string | null; currency: string; name: string | null };

type Naming = { organizationId: string; wallet: Pick<NamedWallet, 'walletId' | 'currency'>; name: string };

export const saveWalletName = async (
  db: Db,
  { organizationId, wallet: { walletId, currency }, name }: Naming,
): Promise<void> => {
  if (walletId) await updateWallet(db, walletId, { name });
  else await saveDefaultWalletName(db, { organizationId, currency, name: cleanWalletName(name) });
};

export const WALLET_GONE_ERROR = 'لم يُحفظ التغيير: حُذفت هذه المحفظة في هذه الأثناء، أو لم تعد متاحة لك.';

/** Changes a wallet's name or kind. Its currency can't change, because the money in it has that currency. */
export const updateWallet = (
  db: Db,
  walletId: string,
  values: Partial<Omit<WalletValues, 'currency'>>,
): Promise<void> =>
  db.transaction().execute(async (tx) => {
    const stored = tx.selectFrom('wallets').select('id').where('id', '=', walletId);
    if (!(await stored.executeTakeFirst())) throw new UserFacingError(WALLET_GONE_ERROR);
    await change(tx, walletId, storedColumns(WALLET_COLUMNS, values));
  });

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

/** Archives or unarchives a wallet. An archived one keeps its money, but forms no longer offer it. */
export const setWalletArchived = async (db: Db, walletId: string, isArchived: boolean): Promise<void> => {
  await change(db, walletId, { archived_at: isArchived ? new Date().toISOString() : null });
};

/**
 * The wallet's money returns to the currency's default wallet; the server does the same with rows that arrive later.
 */
export const deleteWallet = (db: Db, walletId: string): Promise<void> =>
  db.transaction().execute(async (tx) => {
    await tx.updateTable('transactions').set({ wallet_id: null }).where('wallet_id', '=', walletId).execute();
    await tx.deleteFrom('wallets').where('id', '=', walletId).execute();
    // The cached totals would show the deleted wallet once more, without its name.
    await tx.deleteFrom('known_wallet_totals').execute();
  });
