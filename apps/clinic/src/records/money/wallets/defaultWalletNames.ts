/*
 * Reads and writes the names of default wallets, which have no id of their own and are known by
 * clinic and currency. Several rows may exist for one currency, so writes address all of them, and
 * reading picks one name from the sorted rows.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { rememberBuilders } from '#/library/data/rememberBuilders';
import { stableUuid } from '#/utils/stableUuid';

type Db = Kysely<ClinicDatabase>;

/** The names that a clinic gave the default wallets of its currencies, the newest first. */
export const createBuildDefaultWalletNamesQuery = rememberBuilders(
  (organizationId: string) => (db: Db) =>
    db
      .selectFrom('default_wallet_names')
      .where('organization_id', '=', organizationId)
      .select(['id', 'currency', 'name'])
      .orderBy('updated_at', 'desc')
      .orderBy('id'),
);

type NameRow = { currency: string | null; name: string | null };

/** The newest name of each currency's default wallet, if it has one. */
export const defaultWalletNamesOf = (rows: readonly NameRow[]): Readonly<Partial<Record<string, string>>> => {
  const names: Record<string, string> = {};
  for (const { currency, name } of rows) {
    const text = name?.trim();
    // The first usable name stays, so the rows must come newest first, as the query sorts them. A
    // blank name does not take the place: after " ", an older "Box" is still found.
    if (currency && text) names[currency] ??= text;
  }
  return names;
};

/**
 * Derived from clinic and currency alone, so devices that each name the same wallet while offline
 * create the same row id, not two rows.
 */
export const defaultWalletNameId = (organizationId: string, currency: string): Promise<string> =>
  stableUuid(organizationId, `default_wallet_names:${organizationId}:${currency}`);

type Naming = { organizationId: string; currency: string; name: string; nowIso?: string };

/** Names a currency's default wallet; an empty name gives it back its usual label. */
export const saveDefaultWalletName = async (
  db: Db,
  { organizationId, currency, name, nowIso = new Date().toISOString() }: Naming,
): Promise<void> => {
  const text = name.trim();
  const id = await defaultWalletNameId(organizationId, currency);
  await db.transaction().execute(async (tx) => {
    // Deletes by currency, not by the derived id, since a row with another id would bring its old
    // name back.
    if (!text) {
      await tx
        .deleteFrom('default_wallet_names')
        .where('organization_id', '=', organizationId)
        .where('currency', '=', currency)
        .execute();
      return;
    }
    const known = await tx
      .selectFrom('default_wallet_names')
      .where('organization_id', '=', organizationId)
      .where('currency', '=', currency)
      .select('id')
      .execute();
    if (known.length > 0) {
      // Every known row gets the same name and time, so it does not matter which of them sorts
      // first.
      await tx
        .updateTable('default_wallet_names')
        .where(
          'id',
          'in',
          known.map((row) => row.id),
        )
        .set({ name: text, updated_at: nowIso })
        .execute();
      return;
    }
    // The derived id is used only here, when the currency has no row yet; existing rows keep their
    // ids.
    const row = { id, organization_id: organizationId, currency, name: text, created_at: nowIso, updated_at: nowIso };
    await tx.insertInto('default_wallet_names').values(row).execute();
  });
};
