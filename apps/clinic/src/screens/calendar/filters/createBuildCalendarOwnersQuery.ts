import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

/** The user's external calendars and those that colleagues share with the team, with their owners. */
export const createBuildCalendarOwnersQuery = (db: Kysely<ClinicDatabase>) =>
  db.selectFrom('user_external_calendars').select(['id', 'user_id', 'color']).orderBy('created_at');
