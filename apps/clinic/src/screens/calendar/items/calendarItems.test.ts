/*
 * Tests how rows of the server and events of the device become spans, how the two are merged, and
 * how a second reading reuses the spans of the first. Days are counted from `origin`, 28 April, so
 * day 2 is 30 April, when the clocks change in Cairo. Rows and device events pass through
 * different converters but have to arrive at the same form, since merging compares them.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { CalendarItemMeta } from '#/records/appointments/block/calendarItem';
import type { CalendarItemRow } from './calendarItemRow';
import { calendarItemRowToSpan } from './calendarItemRowToSpan';
import { deviceEventToSpan } from './deviceEventToSpan';
import { mergeDeviceCalendarSpans } from './mergeDeviceCalendarSpans';
import { reconcileSpans } from './reconcileSpans';

/** Two days before summer time begins in Cairo. */
const origin = new Date('2027-04-28T12:00:00Z');

/**
 * The default visit lasts from 9:30 to 10:15 in Cairo, which is three hours ahead of UTC on that
 * day.
 */
const row = (values: Partial<CalendarItemRow>) =>
  ({
    item_type: 'appointment',
    item_id: 'visit',
    starts_at: '2027-04-30T06:30:00.000Z',
    ends_at: '2027-04-30T07:15:00.000Z',
    ...values,
  }) as CalendarItemRow;
const toSpan = (values: Partial<CalendarItemRow>) => calendarItemRowToSpan(row(values), origin);

/** "2 0:00 - 4 23:59" */
const write = ({ start, end }: ReturnType<typeof calendarItemRowToSpan>) =>
  [start, end].map(({ day, hours, minutes }) => `${day} ${hours}:${String(minutes).padStart(2, '0')}`).join(' - ');

// `origin` is noon in UTC and thus 28 April in Cairo as well as in New York, so a case that
// changes the zone keeps the same day 0.
beforeEach(() => {
  vi.stubEnv('TZ', 'Africa/Cairo');
});
afterEach(() => {
  vi.unstubAllEnvs();
});

const blocked = { item_type: 'member-blocked', item_id: 'blocked-1', is_all_day: 1 };
/**
 * With one argument both moments are equal, as they are for a task.
 */
const from = (starts_at: string, ends_at = starts_at) => ({ starts_at, ends_at });
// Two hours pass from 21:00Z to 23:00Z, but the clock goes from 23:00 to 2:00, because Cairo moves
// from UTC+2 to UTC+3 in between. The moment of the all-day task would put it on day 3, and its
// `due_date` puts it on day 2. Likewise the days off begin on day 1 by their date, though their
// moment falls on day 0. Day 183 is 28 October.
it.each<[string, Partial<CalendarItemRow>, string]>([
  ['an appointment', {}, '2 9:30 - 2 10:15'],
  ['an appointment while summer time begins', from('2027-04-29T21:00Z', '2027-04-29T23:00Z'), '1 23:00 - 2 2:00'],
  ['an appointment before the page', from('2027-04-27T21:30Z', '2027-04-27T22:30Z'), '-1 23:30 - 0 0:30'],
  ['a task', { item_type: 'task', ...from('2027-04-30T06:30Z') }, '2 9:30 - 2 9:30'],
  [
    'an all-day task from another time zone',
    { item_type: 'task', is_all_day: 1, due_date: '2027-04-30', ...from('2027-05-01T03:00Z') },
    '2 0:00 - 2 23:59',
  ],
  ['leave of some hours', { ...blocked, is_all_day: 0, ends_at: '2027-05-02T07:15Z' }, '2 9:30 - 4 10:15'],
  ['a day off of 23 hours', { ...blocked, start_date: '2027-04-30', end_date: '2027-05-01' }, '2 0:00 - 2 23:59'],
  ['a day off of 25 hours', { ...blocked, start_date: '2027-10-28', end_date: '2027-10-29' }, '183 0:00 - 183 23:59'],
  [
    'days off from another time zone',
    { ...blocked, start_date: '2027-04-29', end_date: '2027-05-02', ...from('2027-04-28T11:00Z', '2027-05-01T11:00Z') },
    '1 0:00 - 3 23:59',
  ],
])('converts the times of %s', (_, values, expected) => {
  expect(write(toSpan(values))).toBe(expected);
});

// `toMatchObject` checks only the fields that are named. The id `task-task-1` shows that just one
// prefix is removed, and the blocked time without names that its assignee becomes null, not an
// empty text.
it.each<[Partial<CalendarItemRow>, Partial<CalendarItemMeta>]>([
  [
    { patient_profile_id: 'patient', first_name: 'سامر', chair_hex_color: '#ff0000' },
    {
      id: 'visit',
      status: 'scheduled',
      color: '#ff0000',
      patient_profile: { id: 'patient', first_name: 'سامر', last_name: undefined, archived_at: undefined },
    },
  ],
  [
    { item_type: 'task', item_id: 'task-task-1', is_all_day: 1, due_date: '2027-03-01' },
    { type: 'task', id: 'task-1', due_is_all_day: true, due_date: '2027-03-01' },
  ],
  [
    { ...blocked, notes: 'سفر', first_name: 'ليلى', last_name: 'حداد' },
    { type: 'member-blocked', id: '1', reason: 'سفر', assignee_name: 'ليلى حداد' },
  ],
  [blocked, { assignee_name: null }],
  [
    { item_type: 'calendar-event-remote', item_id: 'remote-1', event_title: 'اجتماع' },
    { type: 'calendar-event-remote', id: '1', title: 'اجتماع', is_all_day: false },
  ],
])('converts the details of %o', (values, meta) => {
  expect(toSpan(values).meta).toMatchObject(meta);
});

const deviceEvent = (start: string, end: string, values = {}) => ({
  id: '1',
  calendarId: 'own',
  title: 'اجتماع',
  notes: null,
  startDate: new Date(start),
  endDate: new Date(end),
  allDay: false,
  color: '#00ff00',
  ...values,
});
const local = (start: string, end: string, values?: object, allDayIsUtc = true) =>
  deviceEventToSpan(deviceEvent(start, end, values), origin, { allDayIsUtc });

// Android gives all-day events as midnights in UTC with an exclusive end, so 30 April to 2 May
// fills days 2 and 3. In New York the first of these midnights is still the evening of the 29th,
// and local reading would be a day early. The iPhone gives local times up to the last second. Its
// 22:00Z is 1:00 in Cairo, where this day has no midnight, and the span must begin at 0:00
// nevertheless.
it.each<[string, string, string, string, boolean, boolean, string]>([
  ['by the clocks here', 'Africa/Cairo', '2027-04-29T22:30Z', '2027-04-30T07:15Z', false, true, '2 1:30 - 2 10:15'],
  ['from Android', 'Africa/Cairo', '2027-04-30', '2027-05-02', true, true, '2 0:00 - 3 23:59'],
  ['from Android in the west', 'America/New_York', '2027-04-30', '2027-05-01', true, true, '2 0:00 - 2 23:59'],
  ['from an iPhone', 'Africa/Cairo', '2027-04-29T22:00Z', '2027-04-30T20:59:59Z', true, false, '2 0:00 - 2 23:59'],
  ['before the page', 'Africa/Cairo', '2027-04-27', '2027-04-28', true, true, '-1 0:00 - -1 23:59'],
])('converts the times of a device event %s', (_, zone, start, end, allDay, allDayIsUtc, expected) => {
  vi.stubEnv('TZ', zone);
  expect(write(local(start, end, { allDay }, allDayIsUtc))).toBe(expected);
});

/**
 * Months count from 0, so 3 is April, and the hours are those of the stubbed zone.
 */
const remote = (id: string, hours: number, minutes: number, title: string | null = 'اجتماع') =>
  toSpan({
    item_type: 'calendar-event-remote',
    item_id: `remote-${id}`,
    event_title: title,
    starts_at: new Date(2027, 3, 30, hours, minutes).toISOString(),
  });
/**
 * The offset is Cairo's on that day, so `at('10:00')` and `remote('a', 10, 0)` begin at the same
 * moment. Their ends differ, at 23:00 and 10:15, which doesn't keep them from being merged.
 */
const at = (time: string, values?: object) => local(`2027-04-30T${time}+03:00`, '2027-04-30T20:00Z', values);

// The starts may be one minute apart, but the hour has to be the same, so 10:59 and 11:00 stay
// separate. Titles must match exactly, down to a space at the end. A server event is used up by
// its first match: of two equal device events, the second remains on its own. Merged items keep
// the server event's place, and the remaining device events follow at the end.
it.each([
  ['a minute apart', [remote('a', 10, 0)], ['10:01'], ['hybrid-local-0-remote-a']],
  ['two minutes apart', [remote('a', 10, 0)], ['10:02'], ['remote-a', 'local-0']],
  ['a minute apart in another hour', [remote('a', 10, 59)], ['11:00'], ['remote-a', 'local-0']],
  ['with another title', [remote('a', 10, 0, 'اجتماع ')], ['10:00'], ['remote-a', 'local-0']],
  [
    'one for two of the device',
    [remote('a', 10, 0), remote('b', 12, 0)],
    ['10:00', '10:00'],
    ['hybrid-local-0-remote-a', 'remote-b', 'local-1'],
  ],
])('merges events of the server and the device only if they are the same: %s', (_, spans, times, ids) => {
  // The index becomes the id, which gives `local-0` and `local-1`.
  const deviceSpans = times.map((time, id) => at(time, { id }));
  expect(mergeDeviceCalendarSpans(spans, deviceSpans).map(({ id }) => id)).toEqual(ids);
});

it('takes the time of a merged event from the server', () => {
  const [merged] = mergeDeviceCalendarSpans([remote('a', 10, 0)], [at('10:01')]);
  // The start is the server's 10:00, not the device's 10:01, while the color and the details under
  // `local` come from the device.
  expect(merged).toMatchObject({
    start: { hours: 10, minutes: 0 },
    meta: { color: '#00ff00', local: { calendarId: 'own' } },
  });
});

it('reuses the objects of unchanged items', () => {
  // Builds new objects on each call, as a repeated query does, so any identity found below is the
  // work of `reconcileSpans`.
  const read = () => [toSpan({}), at('10:00'), toSpan({ item_id: 'other' })];
  const first = reconcileSpans([], read());
  // If nothing has changed, even the list itself is the old one.
  expect(reconcileSpans(first, read())).toBe(first);

  const moved = toSpan({ starts_at: '2027-04-30T05:30:00.000Z' });
  const second = reconcileSpans(first, [moved, ...read().slice(1)]);
  expect(second[0]).toBe(moved);
  expect(second[1]).toBe(first[1]);

  const fewer = reconcileSpans(first, read().slice(1));
  expect([fewer.length, fewer[0] === first[1]]).toEqual([2, true]);

  // Without an id there is nothing to match by, so the span isn't reused even though its content
  // is equal.
  const nameless = { ...read()[0], id: undefined } as (typeof first)[number];
  expect(reconcileSpans([nameless], [{ ...nameless }])[0]).not.toBe(nameless);
});
