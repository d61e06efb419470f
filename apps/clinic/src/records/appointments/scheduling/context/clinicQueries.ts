import { DAY_MS } from '@quorvelane/domain/durations';
import { LONGEST_APPOINTMENT_MS } from '@quorvelane/domain/longestAppointment';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import { onlyWhileFollowed, watchesTables } from '#/library/data/LiveQuery';
import { rememberBuilders } from '#/library/data/rememberBuilders';
import { LONGEST_EVENT_MS } from '#/records/appointments/longestTimes';

type Db = Kysely<ClinicDatabase>;

const iso = (moment: number) => new Date(moment).toISOString();

/**
 * The appointments between two moments, in all clinics on this device: who works in two of them is busy in both.
 * An appointment is in its patient's clinic, or else in its doctor's.
 */
export const createBuildBookedTimesQuery = rememberBuilders((from: number, to: number) =>
  onlyWhileFollowed((db: Db) => {
    const query = db
      .selectFrom('patient_appointments as a')
      .where('a.starts_at', '>=', iso(from - LONGEST_APPOINTMENT_MS))
      .where('a.starts_at', '<', iso(to))
      .where('a.ends_at', '>', iso(from))
      .where('a.canceled_at', 'is', null)
      .where(sql<boolean>`a.status is not 'cancelled'`)
      .select([
        'a.id',
        'a.starts_at',
        'a.ends_at',
        'a.patient_profile_id',
        'a.assigned_organization_member_id',
        'a.assigned_chair_id',
        sql<string | null>`(select organization_id from patient_profiles where id = a.patient_profile_id)`.as(
          'organization_id',
        ),
      ]);
    // Patients needn't be watched: none moves to another clinic.
    return watchesTables(query, ['patient_appointments']);
  }),
);

/** Everybody's memberships: whose they are, and of which clinic. */
export const buildMembershipsQuery = (db: Db) =>
  db.selectFrom('user_organization_associations').select(['id', 'user_id', 'organization_id']);

export const createBuildBlockedTimesQuery = rememberBuilders((organizationId: string, from: number, to: number) =>
  onlyWhileFollowed((db: Db) =>
    db
      .selectFrom('member_blocked_times')
      .where('organization_id', '=', organizationId)
      // A margin for whole days that were entered in another time zone, where they begin and end at other moments.
      .where('starts_at', '<', iso(to + DAY_MS))
      .where('ends_at', '>', iso(from - DAY_MS))
      .select(['id', 'member_id', 'starts_at', 'ends_at', 'start_date', 'end_date', 'reason']),
  ),
);

/** The events in a member's external calendars. */
export const createBuildExternalEventsQuery = rememberBuilders((userId: string, from: number, to: number) =>
  onlyWhileFollowed((db: Db) =>
    db
      .selectFrom('external_calendar_events')
      .where('starts_at', '>=', iso(from - LONGEST_EVENT_MS))
      .where('starts_at', '<', iso(to + DAY_MS))
      .where('ends_at', '>', iso(from - DAY_MS))
      .where('user_id', '=', userId)
      .where(sql<boolean>`status is not 'cancelled'`)
      .select(['id', 'starts_at', 'ends_at', 'start_date', 'end_date', 'is_all_day', 'user_busy_status']),
  ),
);

export const createBuildChairsInClinicQuery = rememberBuilders(
  (organizationId: string) => (db: Db) =>
    db.selectFrom('chairs').where('organization_id', '=', organizationId).select('archived_at'),
);
