import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { CalendarItemMeta } from '../../../records/appointments/block/calendarItem';
import type { CalendarItemRow } from './calendarItemRow';
import { calendarItemRowToSpan } from './calendarItemRowToSpan';
import { deviceEventToSpan } from './deviceEventToSpan';
import { mergeDeviceCalendarSpans } from './mergeDeviceCalendarSpans';
import { reconcileSpans } from './stableSpans';

const row = (values: Partial<CalendarItemRow>) =>
  ({
    item_type: 'appointment',
    item_id: 'visit',
    start_day: 2,
    start_hours: 9,
    start_minutes: 30,
    end_day: 2,
    end_hours: 10,
    end_minutes: 15,
    ...values,
  }) as CalendarItemRow;

/** "2 0:00 - 4 23:59" */
const write = ({ start, end }: ReturnType<typeof calendarItemRowToSpan>) =>
  [start, end].map(({ day, hours, minutes }) => `${day} ${hours}:${String(minutes).padStart(2, '0')}`).join(' - ');

beforeEach(() => {
  vi.stubEnv('TZ', 'Africa/Cairo');
});
afterEach(() => {
  vi.unstubAllEnvs();
});

const blocked = { item_type: 'member-blocked', item_id: 'blocked-1', is_all_day: 1 };
it.each<[string, Partial<CalendarItemRow>, string]>([
  ['an appointment', { is_all_day: 1 }, '2 9:30 - 2 10:15'],
  ['a task', { item_type: 'task', end_hours: 9 }, '2 9:30 - 2 9:15'],
  ['a task due all day', { item_type: 'task', is_all_day: 1, end_day: 4 }, '2 0:00 - 2 23:59'],
  ['leave of some hours', { ...blocked, is_all_day: 0, end_day: 4 }, '2 9:30 - 4 10:15'],
  ['a day off without an end', { ...blocked, starts_at: '2027-03-01T22:00:00.000Z' }, '2 0:00 - 2 23:59'],
  [
    'a day off until its last moment',
    { ...blocked, starts_at: '2027-03-01T22:00:00.000Z', ends_at: '2027-03-02T21:59:59.999Z' },
    '2 0:00 - 2 23:59',
  ],
  [
    'a day off of 25 hours',
    { ...blocked, starts_at: '2027-10-27T21:00:00.000Z', ends_at: '2027-10-28T22:00:00.000Z' },
    '2 0:00 - 2 23:59',
  ],
  [
    'two days off, one of 23 hours',
    { ...blocked, starts_at: '2027-04-28T22:00:00.000Z', ends_at: '2027-04-30T21:00:00.000Z' },
    '2 0:00 - 3 23:59',
  ],
  [
    'days off that are known by their dates',
    { ...blocked, start_date: '2027-03-01', end_date: '2027-03-04', ends_at: '2027-03-02T00:00:00.000Z' },
    '2 0:00 - 4 23:59',
  ],
  [
    'an event of two days',
    {
      item_type: 'calendar-event-remote',
      event_is_all_day: 1,
      starts_at: '2027-03-01T00:00:00.000Z',
      ends_at: '2027-03-03T00:00:00.000Z',
    },
    '2 0:00 - 3 23:59',
  ],
])('gives %s its time', (_, values, expected) => {
  expect(write(calendarItemRowToSpan(row(values)))).toBe(expected);
});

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
])('tells what is known of %o', (values, meta) => {
  expect(calendarItemRowToSpan(row(values)).meta).toMatchObject(meta);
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
const origin = new Date('2027-04-28T12:00:00Z');
const local = (start: string, end: string, values?: object, allDayIsUtc = true) =>
  deviceEventToSpan(deviceEvent(start, end, values), origin, { allDayIsUtc });

it.each<[string, string, string, string, boolean, boolean, string]>([
  ['by the clocks here', 'Africa/Cairo', '2027-04-29T22:30Z', '2027-04-30T07:15Z', false, true, '2 1:30 - 2 10:15'],
  ['from Android', 'Africa/Cairo', '2027-04-30', '2027-05-02', true, true, '2 0:00 - 3 23:59'],
  ['from Android in the west', 'America/New_York', '2027-04-30', '2027-05-01', true, true, '2 0:00 - 2 23:59'],
  ['from an iPhone', 'Africa/Cairo', '2027-04-29T22:00Z', '2027-04-30T20:59:59Z', true, false, '2 0:00 - 2 23:59'],
  ['before the page', 'Africa/Cairo', '2027-04-27', '2027-04-28', true, true, '-1 0:00 - -1 23:59'],
])('places an event of the device %s', (_, zone, start, end, allDay, allDayIsUtc, expected) => {
  vi.stubEnv('TZ', zone);
  expect(write(local(start, end, { allDay }, allDayIsUtc))).toBe(expected);
});

const remote = (id: string, hours: number, minutes: number, title: string | null = 'اجتماع') =>
  calendarItemRowToSpan(
    row({
      item_type: 'calendar-event-remote',
      item_id: `remote-${id}`,
      event_title: title,
      start_hours: hours,
      start_minutes: minutes,
    }),
  );
const at = (time: string, values?: object) => local(`2027-04-30T${time}+03:00`, '2027-04-30T20:00Z', values);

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
])('shows an event that came both ways once: %s', (_, spans, times, ids) => {
  const deviceSpans = times.map((time, id) => at(time, { id }));
  expect(mergeDeviceCalendarSpans(spans, deviceSpans).map(({ id }) => id)).toEqual(ids);
});

it('keeps the time and colour that the server has of an event', () => {
  const [merged] = mergeDeviceCalendarSpans([remote('a', 10, 0)], [at('10:01')]);
  expect(merged).toMatchObject({
    start: { hours: 10, minutes: 0 },
    meta: { color: '#00ff00', local: { calendarId: 'own' } },
  });
});

it('keeps the objects of what was read again unchanged', () => {
  const read = () => [calendarItemRowToSpan(row({})), at('10:00'), calendarItemRowToSpan(row({ item_id: 'other' }))];
  const first = reconcileSpans([], read());
  expect(reconcileSpans(first, read())).toBe(first);

  const moved = calendarItemRowToSpan(row({ start_hours: 8 }));
  const second = reconcileSpans(first, [moved, ...read().slice(1)]);
  expect(second[0]).toBe(moved);
  expect(second[1]).toBe(first[1]);

  const fewer = reconcileSpans(first, read().slice(1));
  expect([fewer.length, fewer[0] === first[1]]).toEqual([2, true]);

  const nameless = { ...read()[0], id: undefined } as (typeof first)[number];
  expect(reconcileSpans([nameless], [{ ...nameless }])[0]).not.toBe(nameless);
});
