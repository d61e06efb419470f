import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { nameOrder } from '#/library/data/nameOrder';

/** A clinic's categories of expenses, by name. */
export const createBuildExpenseCategoriesQuery = (organizationId: string) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('expense_categories')
    .where('organization_id', '=', organizationId)
    .select(['id', 'id as key', 'name', 'hex_color'])
    .orderBy(nameOrder('name'))
    .orderBy('id');
