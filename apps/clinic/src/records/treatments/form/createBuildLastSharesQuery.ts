import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';

/** The doctor's shares of profit and expenses in their latest treatment that has any. */
export const createBuildLastSharesQuery = (doctorId: string) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('treatments')
    .select(['assigned_organization_member_profit_share', 'assigned_organization_member_expense_share'])
    // The unary plus keeps SQLite from the doctor's index: searching the clinic's latest treatments is faster than
    // sorting all of the doctor's.
    .where(sql`+assigned_organization_member_id`, '=', doctorId)
    .where('assigned_organization_member_profit_share', 'is not', null)
    .orderBy('created_at', 'desc')
    .limit(1);
