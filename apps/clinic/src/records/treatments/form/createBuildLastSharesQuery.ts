import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';

/** What the doctor was last given of a treatment and of its expenses; no row where nobody has settled that yet. */
export const createBuildLastSharesQuery = (doctorId: string) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('treatments')
    .select(['assigned_organization_member_profit_share', 'assigned_organization_member_expense_share'])
    // A plus: it is found sooner among the clinic's latest treatments than by sorting all of the doctor's.
    .where(sql`+assigned_organization_member_id`, '=', doctorId)
    .where('assigned_organization_member_profit_share', 'is not', null)
    .orderBy('created_at', 'desc')
    .limit(1);
