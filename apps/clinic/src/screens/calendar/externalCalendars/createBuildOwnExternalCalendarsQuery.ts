import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { rememberBuilders } from '../../../library/data/rememberBuilders';

/** The calendars that a user has linked, the main one first. */
export const createBuildOwnExternalCalendarsQuery = rememberBuilders(
  (userId: string) => (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('user_external_calendars as calendars')
      .leftJoin('user_external_calendar_details as details', 'details.id', 'calendars.id')
      .where('calendars.user_id', '=', userId)
      .select(['calendars.id', 'details.name', 'calendars.color', 'calendars.visibility'])
      .orderBy('calendars.is_primary', 'desc')
      .orderBy('details.name')
      .orderBy('calendars.created_at', 'desc'),
);
