/*
 * Reads the current user's external calendars live, and suspends the caller until they are loaded.
 * Names come from a separate details table that shares the calendar's id. After the primary
 * calendar the rows follow by name, and equal names by the newest first.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { useLiveSuspenseQuery } from '#/library/data/liveQueries';
import { rememberBuilders } from '#/library/data/rememberBuilders';
import { useUser } from '#/library/user/userContext';

/** The external calendars that a user has linked, the primary one first. */
const createBuildOwnExternalCalendarsQuery = rememberBuilders(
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

export type OwnExternalCalendar = {
  id: string;
  /**
   * Null when the details row is missing or has no name. The left join keeps such a calendar in
   * the list, so callers need a substitute label.
   */
  name: string | null;
  color: string | null;
  /** "team" or "private" */
  visibility: string | null;
};

export const useOwnExternalCalendars = (): readonly OwnExternalCalendar[] =>
  useLiveSuspenseQuery(createBuildOwnExternalCalendarsQuery(useUser().userId), 'calendar:own-calendars').data;
