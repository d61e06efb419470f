import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Transaction } from 'kysely';

/** A category that was added in another record's form, and is stored with that record. */
export type PendingCategory = { id: string; name: string };

export type CategoryTable = 'treatment_type_categories' | 'lab_service_categories';

type Options = {
  table: CategoryTable;
  categoryId: string | null | undefined;
  newCategory: PendingCategory | null | undefined;
  organizationId: string;
  now: string;
};

/**
 * Stores a new category if it is still the chosen one. Call it within the database transaction that stores the record.
 */
export const insertPendingCategory = async (
  db: Transaction<ClinicDatabase>,
  { table, categoryId, newCategory, organizationId, now }: Options,
): Promise<void> => {
  const name = newCategory?.name.trim();
  if (!name || !categoryId || newCategory?.id !== categoryId) return;
  await db
    .insertInto(table)
    .values({ id: categoryId, name, organization_id: organizationId, created_at: now, updated_at: now })
    .execute();
};
