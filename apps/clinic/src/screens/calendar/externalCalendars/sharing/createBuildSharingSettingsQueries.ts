/*
 * Builds the two queries that read a user's stored sharing settings. Each yields at most one row,
 * and an empty result tells the dialog that saving must insert a row, not update one.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { rememberBuilders } from '#/library/data/rememberBuilders';

type Db = Kysely<ClinicDatabase>;

export const createBuildCalendarPreferencesQuery = rememberBuilders(
  (userId: string) => (db: Db) =>
    db
      .selectFrom('user_preferences')
      .where('user_id', '=', userId)
      .select(['id', 'default_calendar_visibility'])
      .limit(1),
);

export const createBuildAvailabilitySharingQuery = rememberBuilders(
  (userId: string) => (db: Db) =>
    db.selectFrom('member_availability_sharing').where('user_id', '=', userId).select(['id', 'enabled']).limit(1),
);
