import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { createId } from '../../../utils/createId';

type Values = { name: string; hex_color: string | null; organizationId: string };

/** Adds a category of expenses. Two may have the same name. */
export const submitExpenseCategory = async (
  db: Kysely<ClinicDatabase>,
  { name, hex_color, organizationId }: Values,
) => {
  const id = createId();
  const now = new Date().toISOString();
  await db
    .insertInto('expense_categories')
    .values({
      id,
      name,
      hex_color: hex_color || null,
      organization_id: organizationId,
      created_at: now,
      updated_at: now,
    })
    .execute();
  return { id, name, hex_color };
};
