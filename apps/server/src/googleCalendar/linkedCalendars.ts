/*
 * Fills the store with the calendars and events of a test identity, and empties it of them when
 * the link goes. `linkCalendars` and `unlinkCalendars` both change the link and then call
 * `keepCalendars`, which writes what should be there and removes the user's other rows. Link and
 * rows change in one transaction, so neither is stored without the other.
 */
import type { StoredRow, TableName } from '@quorvelane/domain/tables';
import type { TestIdentity } from '../auth/testIdentities.ts';
import { makeCalendar } from '../sampleClinics/calendar.ts';
import type { Services } from '../services.ts';
import { stableId } from '../store/stableId.ts';
import { calendarLinksOf } from './calendarLinks.ts';
import { type TestCalendar, testCalendars } from './testCalendars.ts';

/**
 * Days counted from today, both ends included: 84 - (-28) + 1 = 113 days, so a weekly event comes
 * 16 times, or 17 if it falls on today's weekday.
 */
const FIRST_DAY = -28;
const LAST_DAY = 84;

/** What a user's linked calendars consist of; events go before the calendars that they name. */
const tables = [
  'external_calendar_event_details',
  'external_calendar_events',
  'user_external_calendar_details',
  'user_external_calendars',
] as const satisfies readonly TableName[];

type Event = Partial<StoredRow<'external_calendar_events'>> & { title: string };

const eventsOf = ({ weekly = [], wholeDays = [] }: TestCalendar, today: Date): Event[] => {
  const { at, dateOf, weekday } = makeCalendar(today);
  // A whole-day event ends at the midnight after its last day: `day: 9, days: 2` covers days 9 and
  // 10 and ends on day 11.
  const midnight = (day: number) => `${dateOf(day)}T00:00:00.000Z`;
  const days = Array.from({ length: LAST_DAY - FIRST_DAY + 1 }, (_, index) => FIRST_DAY + index);
  return [
    ...days.flatMap((day) =>
      weekly
        .filter((event) => event.weekday === weekday(day))
        .map(({ title, from, to }) => ({ title, starts_at: at(day, from), ends_at: at(day, to), is_all_day: 0 })),
    ),
    ...wholeDays.map(({ title, day, days: count }) => ({
      title,
      starts_at: midnight(day),
      ends_at: midnight(day + count),
      start_date: dateOf(day),
      end_date: dateOf(day + count),
      is_all_day: 1,
    })),
  ];
};

/** Makes these calendars, and no others, the user's. Those that were there keep whom they are shared with. */
const keepCalendars = ({ rows, store }: Services, userId: string, calendars: readonly TestCalendar[], now: Date) =>
  store.transaction(() => {
    const kept = new Set<string>();
    const write = <T extends (typeof tables)[number]>(table: T, row: Partial<StoredRow<T>> & { id: string }) => {
      const at = now.toISOString();
      const created_at = rows.read(table, row.id)?.created_at ?? at;
      rows.write(table, { created_at, updated_at: at, ...row, user_id: userId });
      // The table is part of the key because a calendar and its details share one id, as do an
      // event and its details.
      kept.add(`${table}/${row.id}`);
    };
    const [preferences] = rows.find('user_preferences', { user_id: userId });
    for (const [index, calendar] of calendars.entries()) {
      // The id comes from the user and the calendar's name, so linking again finds the same row,
      // and with it the `visibility` chosen before. A renamed calendar counts as a new one.
      const id = stableId('google-calendar', userId, calendar.name);
      write('user_external_calendars', {
        id,
        color: calendar.color,
        is_primary: index === 0 ? 1 : 0,
        visibility:
          rows.read('user_external_calendars', id)?.visibility ?? preferences?.default_calendar_visibility ?? 'private',
        source: 'google',
      });
      write('user_external_calendar_details', { id, name: calendar.name });
      for (const { title, ...times } of eventsOf(calendar, now)) {
        // The start is part of the id, which tells the weeks of one event apart; two events of one
        // title and start in a calendar would be one row.
        const eventId = stableId('google-event', id, title, String(times.starts_at));
        write('external_calendar_events', {
          id: eventId,
          user_external_calendar_id: id,
          status: 'confirmed',
          user_busy_status: 'busy',
          ...times,
        });
        write('external_calendar_event_details', { id: eventId, title });
      }
    }
    // With no calendars `kept` is empty, and all of the user's rows in these tables go.
    for (const table of tables) {
      for (const { id } of rows.find(table, { user_id: userId })) {
        if (!kept.has(`${table}/${id}`)) rows.remove(table, id);
      }
    }
  });

/** Links the calendars that the identity has with Google; they take the place of those linked before. */
export const linkCalendars = (
  services: Services,
  userId: string,
  { subject, email }: Pick<TestIdentity, 'subject' | 'email'>,
): void => {
  const { calendars = [], losesConsent } = testCalendars[subject] ?? {};
  const links = calendarLinksOf(services.store);
  services.store.transaction(() => {
    // Read before `save` replaces the row. For an identity with `losesConsent`, the first link
    // stores `needs_consent` 1, and a second one with the same `subject` stores 0.
    const isFirstConsent = links.find(userId)?.subject !== subject;
    links.save({ account_id: userId, subject, email, needs_consent: losesConsent && isFirstConsent ? 1 : 0 });
    keepCalendars(services, userId, calendars, new Date());
  });
};

export const unlinkCalendars = (services: Services, userId: string): void =>
  services.store.transaction(() => {
    calendarLinksOf(services.store).remove(userId);
    keepCalendars(services, userId, [], new Date());
  });
