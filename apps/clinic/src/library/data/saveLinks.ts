import type { ClinicDatabase, ColumnName, TableName } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { createId } from '#/utils/createId';

/** A table whose rows attach things to a record, such as labels to a patient. */
type LinkTable = { [T in TableName]: { table: T; owner: ColumnName<T>; thing: ColumnName<T> } }[TableName];

type Changes = {
  ownerId: string;
  /** The ids that were attached when the user opened the form. */
  before: readonly string[];
  after: readonly string[];
  now: string;
};

type LinkRow = Record<string, string>;

/** Writes only the links that the user added or removed, so that those of colleagues who edit the same record stay. */
export const saveLinks = async (
  db: Kysely<ClinicDatabase>,
  { table, owner, thing }: LinkTable,
  { ownerId, before, after, now }: Changes,
): Promise<void> => {
  const links = db as unknown as Kysely<Record<string, LinkRow>>;
  const removed = before.filter((id) => !after.includes(id));
  if (removed.length > 0) {
    await links.deleteFrom(table).where(owner, '=', ownerId).where(thing, 'in', removed).execute();
  }
  const added = [...new Set(after)].filter((id) => !before.includes(id));
  if (added.length === 0) return;
  const attached = await links
    .selectFrom(table)
    .select(`${thing} as thing`)
    .where(owner, '=', ownerId)
    .where(thing, 'in', added)
    .execute();
  const missing = added.filter((id) => !attached.some((link) => link.thing === id));
  if (missing.length === 0) return;
  await links
    .insertInto(table)
    .values(missing.map((id) => ({ id: createId(), [owner]: ownerId, [thing]: id, created_at: now, updated_at: now })))
    .execute();
};
