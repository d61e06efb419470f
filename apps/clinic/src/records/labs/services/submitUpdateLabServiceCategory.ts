/*
 * Hands a category's id and new name to the shared category update, with the table fixed to that
 * of lab services.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { submitUpdateCategory } from '#/records/services/categories/submitUpdateCategory';

export const submitUpdateLabServiceCategory = (
  db: Kysely<ClinicDatabase>,
  category: { categoryId: string; name: string },
): Promise<void> => submitUpdateCategory(db, { table: 'lab_service_categories', ...category });
