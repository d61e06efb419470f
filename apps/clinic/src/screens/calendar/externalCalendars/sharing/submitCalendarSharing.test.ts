/*
 * Checks submitCalendarSharing against a real test database by saving three times in a row and
 * reading the tables back. Each test starts with three calendars that are shared with the team:
 * two of the user who saves and one of somebody else. The later saves build on the rows that the
 * first one inserted.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { submitCalendarSharing } from './submitCalendarSharing';

let clinic: Awaited<ReturnType<typeof openTestDatabase>>;
beforeEach(async () => {
  // Replaces Date alone, so that updated_at is predictable while real timers keep running for the
  // database.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-03-02T09:00:00Z') });
  clinic = await openTestDatabase();
  const rana = { user_id: 'rana', visibility: 'team', updated_at: '2026-03-01T09:00:00.000Z' };
  await clinic.insert('user_external_calendars', { id: 'work', ...rana }, { id: 'home', ...rana });
  // The later user_id overrides the spread one. This calendar isn't among ownCalendarIds, so it
  // must keep its visibility and its old date.
  await clinic.insert('user_external_calendars', { ...rana, id: 'other', user_id: 'samer' });
});
afterEach(async () => {
  vi.useRealTimers();
  await clinic.powersync.close();
});

const NOW = '2026-03-02T09:00:00.000Z';
const save = (options: Partial<Parameters<typeof submitCalendarSharing>[1]>) =>
  submitCalendarSharing(clinic.db, {
    userId: 'rana',
    futureCalendars: false,
    calendarVisibility: { work: true },
    ownCalendarIds: ['work', 'home'],
    hasExistingPreferences: false,
    hasExistingAvailabilitySharing: false,
    ...options,
  });
const read = (table: 'user_preferences' | 'member_availability_sharing' | 'user_external_calendars') =>
  clinic.db.selectFrom(table).selectAll().orderBy('id').execute();

it('shares the ticked calendars, and keeps one row for each other setting', async () => {
  // home is missing from calendarVisibility, so it becomes private, while work stays with the
  // team.
  await save({ shareAvailabilityAcrossOrgs: true });
  expect(await read('user_external_calendars')).toMatchObject([
    { id: 'home', visibility: 'private', updated_at: NOW },
    { id: 'other', visibility: 'team', updated_at: '2026-03-01T09:00:00.000Z' },
    { id: 'work', visibility: 'team', updated_at: NOW },
  ]);
  expect(await read('user_preferences')).toMatchObject([{ user_id: 'rana', default_calendar_visibility: 'private' }]);
  expect(await read('member_availability_sharing')).toMatchObject([{ user_id: 'rana', enabled: 1 }]);

  // From here on the rows exist. Passing true makes the saves update them; the expected arrays of
  // one element would fail on a second row.
  const isThere = { hasExistingPreferences: true, hasExistingAvailabilitySharing: true };
  await save({ ...isThere, futureCalendars: true, shareAvailabilityAcrossOrgs: false });
  expect(await read('user_preferences')).toMatchObject([{ default_calendar_visibility: 'team' }]);
  expect(await read('member_availability_sharing')).toMatchObject([{ enabled: 0 }]);

  // shareAvailabilityAcrossOrgs is left out, so the 0 of the save before must survive.
  await save({ ...isThere });
  expect(await read('member_availability_sharing')).toMatchObject([{ enabled: 0 }]);
});
