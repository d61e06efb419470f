import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { createId } from '#/utils/createId';
import { generateStableHexColor } from '#/utils/labelColorUtils';

export type CatalogueRow = {
  organizationId: string;
  /** The id of the row to change; null adds a new one. */
  editId: string | null;
  name: string;
  hex_color?: string | null;
};

/** Adds or changes a row that consists of a name and a colour; returns its id. A new one gets a colour by itself. */
export const saveCatalogueRow = async (
  db: Kysely<ClinicDatabase>,
  table: 'chairs' | 'expense_categories',
  { organizationId, editId, name, hex_color }: CatalogueRow,
): Promise<string> => {
  const now = new Date().toISOString();
  if (editId) {
    const changes = { name, hex_color: hex_color || null, updated_at: now };
    await db.updateTable(table).set(changes).where('id', '=', editId).execute();
    return editId;
  }
  const id = createId();
  await db
    .insertInto(table)
    .values({
      id,
      name,
      hex_color: hex_color || generateStableHexColor(id),
      organization_id: organizationId,
      created_at: now,
      updated_at: now,
    })
    .execute();
  return id;
};
