/*
 * Checks how items become agenda rows and where the list opens. The helpers build items and
 * doctors from decimal hours, and `nameOf` shortens each row to a text, so that a whole day can be
 * compared as one list. The current time is passed in as `now`, so the same items can be tested as
 * a past day, today or a coming day.
 */
import { expect, it } from 'vitest';
import { contiguousDayAxis } from '#/components/calendar/dayAxis';
import { dayTimeAt } from '#/components/calendar/dayTime';
import type { CalendarItemMeta, CalendarItemSpan } from '#/records/appointments/block/calendarItem';
import type { DoctorOfDay } from '../people/doctorsOfDay';
import { type AgendaListRow, findNow, hourAfter, toAgendaRows } from './agendaRows';

/**
 * A single day, so the items of days 2, 3 and 5 below lie outside the axis and are listed all the
 * same.
 */
const axis = contiguousDayAxis(new Date(2026, 11, 19), 1);

/**
 * `from` and `to` are hours after the day's midnight: 12.5 is 12:30, and 26 is 2:00 on the next
 * day. Without a type in its `meta`, the item counts as an appointment.
 */
const item = (
  id: string,
  day: number,
  from: number,
  to: number,
  meta: CalendarItemMeta = { id },
): CalendarItemSpan => ({
  id,
  start: dayTimeAt(day, from * 60),
  end: dayTimeAt(day, to * 60),
  meta,
});
/**
 * Has no assigned member, which makes it a closure of the clinic and not one person's absence.
 */
const CLOSURE: CalendarItemMeta = {
  type: 'member-blocked',
  id: 'closure',
  assigned_organization_member_id: null,
  assigned_doctor_user_id: null,
  assignee_name: null,
  starts_at: null,
  ends_at: null,
  start_date: null,
  reason: null,
  is_all_day: false,
  color: '',
};
/**
 * Before all items, so that no day is today or past.
 */
const LONG_AGO = new Date(2026, 0, 1);
const rows = toAgendaRows(
  [
    item('late', 5, 10, 12.5),
    item('closed', 2, 9, 10, CLOSURE),
    item('early', 5, 9.5, 11),
    item('before', 3, 22, 26),
    item('same time', 5, 10, 10.5),
  ],
  { axis, now: LONG_AGO },
);

/**
 * For an hour, "all" stands for null, "-" for undefined, and nothing after the colon for an empty
 * list, so "12: " means that nobody is free.
 */
const nameOf = (row: AgendaListRow) => {
  if (row.type === 'header') return row.date;
  if (row.type === 'item') return row.span.id;
  if ('items' in row) return `${row.type}: ${row.items.map(({ span }) => span.id).join()}`;
  return `${row.hour}: ${row.free === null ? 'all' : (row.free?.map(({ memberId }) => memberId).join() ?? '-')}`;
};

// "late" and "same time" both begin at 10:00 and keep the order in which they were given. "before"
// runs past midnight, but has a row on its first day only.
it('lists items in the order of time, visits under the day on which they begin', () => {
  expect(rows.map(nameOf)).toEqual([
    ...['2026-12-21', 'closed', '2026-12-22', 'before'],
    ...['2026-12-24', 'early', 'late', 'same time'],
  ]);
});

// Row 0 has just a closure, which doesn't move the day's last end, so 9:00 is proposed. Row 2
// follows a visit that ends at 2:00 the next day. Row 4 takes the latest end, 12:30, though the
// visit listed last ends at 10:30.
it.each([
  [0, new Date(2026, 11, 21, 9), new Date(2026, 11, 21, 10)],
  [2, new Date(2026, 11, 23, 2), new Date(2026, 11, 23, 3)],
  [4, new Date(2026, 11, 24, 12, 30), new Date(2026, 11, 24, 13, 30)],
])('proposes the hour after the last appointment of the day in row %i', (index, from, to) => {
  const header = rows[index];
  if (header?.type !== 'header') throw new Error('No header');
  expect(hourAfter(header)).toEqual({ starts_at: from.toISOString(), ends_at: to.toISOString() });
});

// Each time is 15:00, and a heading must lie after it: the 20th leads to the 21st, the 23rd to the
// 24th, and after the 25th there is nothing.
it.each([
  [20, 0],
  [23, 4],
  [25, -1],
])('opens on the %ith, a day without items, at the next day that has some', (date, index) => {
  expect(findNow(rows, new Date(2026, 11, date, 15))).toBe(index);
});

const doctor = (memberId: string, ...busy: [number, number][]): DoctorOfDay => ({
  memberId,
  userId: null,
  name: memberId,
  shortName: memberId,
  works: [[9 * 60, 13 * 60]],
  busy: busy.map(([from, to]) => [from * 60, to * 60]),
  isFiltered: false,
});
/**
 * The times stand in `meta` too, because the order around "now" is computed from `starts_at` and
 * `ends_at`, not from the span.
 */
const visit = (id: string, from: number, to: number, status: string, doctorId = 'rana') => {
  const at = (hour: number) => new Date(2026, 11, 19, 0, hour * 60).toISOString();
  const times = { starts_at: at(from), ends_at: at(to) };
  return item(id, 0, from, to, { id, status, assigned_organization_member_id: doctorId, ...times });
};
const TODAY = [
  visit('next', 12, 13, 'scheduled', 'samer'),
  visit('waits', 10.5, 11, 'checked_in'),
  visit('done', 9, 10, 'completed'),
  visit('late', 10, 10.75, 'scheduled', 'samer'),
];
/**
 * Repeats the visits of `TODAY` as busy times, since free doctors are computed from `busy` and not
 * from the items.
 */
const doctorsOn = () => [doctor('rana', [9, 10], [10.5, 11]), doctor('samer', [10, 10.75], [12, 13])];

// At 10:30 both doctors are busy, so "now" has none. "late" should have begun at 10:00 and isn't
// over, so it follows the waiting patient. At 12:00 "samer" has a visit, which leaves "rana". Hour
// 13 has neither items nor a working doctor and gets no row.
it('lists past visits before "now", then waiting and coming ones, and the free doctors of each hour', () => {
  const now = new Date(2026, 11, 19, 10, 30);
  const today = toAgendaRows(TODAY, { axis, now, doctorsOn });
  expect(today.map(nameOf)).toEqual([
    '2026-12-19',
    'done',
    'now: ',
    'waiting: waits',
    'late',
    '11: all',
    '12: rana',
    'next',
  ]);
  expect(findNow(today, now)).toBe(2);
  expect(today[4]).toMatchObject({ span: { meta: { assigned_doctor_name: 'samer' } } });
});

// On a past day an hour needs an item to be listed, and "waits" is an ordinary row, as the waiting
// group exists only today.
it('lists no free doctors on a past day, and shows a coming day also without appointments', () => {
  const past = toAgendaRows(TODAY, { axis, now: new Date(2026, 11, 20, 9), doctorsOn });
  expect(past.map(nameOf)).toEqual(['2026-12-19', '9: -', 'done', '10: -', 'late', 'waits', '12: -', 'next']);
  const empty = toAgendaRows([], { axis, now: LONG_AGO, doctorsOn: () => [doctor('rana'), doctor('samer', [9, 12])] });
  expect(empty.map(nameOf)).toEqual(['2026-12-19', '9: rana', '10: rana', '11: rana', '12: all']);
});

// One filtered doctor is enough to leave `free` undefined for the hour. Hours without items then
// vanish, but "now" stays as the place where the list opens.
it('calls nobody free while a filter hides visits or absences', () => {
  const filtered = [doctor('rana'), doctor('samer')].map((one) => ({ ...one, isFiltered: true }));
  const now = new Date(2026, 11, 19, 10, 30);
  const rowsOf = (at: Date) =>
    toAgendaRows([visit('next', 12, 13, 'scheduled')], { axis, now: at, doctorsOn: () => filtered });
  expect(rowsOf(now).map(nameOf)).toEqual(['2026-12-19', 'now: -', '12: -', 'next']);
  expect(rowsOf(LONG_AGO).map(nameOf)).toEqual(['2026-12-19', '12: -', 'next']);
});

/**
 * Hours can run over several days: from day -1, 14 to 60 covers all of day 0, while 14 to 34 ends
 * there at 10:00.
 */
const away = (id: string, day: number, from: number, to: number, memberId: string | null = null, isAllDay = false) =>
  item(id, day, from, to, {
    ...CLOSURE,
    id,
    assigned_organization_member_id: memberId,
    is_all_day: isAllDay,
  } as CalendarItemMeta);
/**
 * A task has no length, so its start and end are equal.
 */
const task = (id: string, hour: number, completed_at: string | null = null, due_is_all_day = false) =>
  item(id, 0, hour, hour, { type: 'task', id, completed_at, due_is_all_day } as CalendarItemMeta);
const OTHERS = [
  task('some time', 0, null, true),
  task('call', 12),
  task('overdue', 9),
  task('done', 9.5, '2026-12-19'),
  away('rana on leave', -2, 0, 120, 'rana', true),
  away('holiday', -1, 14, 60),
  away('late start', -1, 14, 34),
  away('lunch', 0, 12, 13),
];

// Closures precede absences, so "holiday" comes before "rana on leave", and "lunch" before "call"
// at 12:00. At 11:10 the finished task is past, but "overdue" stays below "now" until it is done.
it.each([
  [
    'another day, whole days at its head',
    LONG_AGO,
    [
      ...['2026-12-19', 'away: holiday,rana on leave', 'allDay: some time'],
      ...['0: ', 'late start', '9: all', 'overdue', 'done', '10: all', '11: all', '12: ', 'lunch', 'call'],
    ],
  ],
  [
    'today, where it opens at "now"',
    new Date(2026, 11, 19, 11, 10),
    [
      ...['2026-12-19', 'late start', 'done', 'now: all', 'away: holiday,rana on leave', 'overdue'],
      ...['allDay: some time', '12: ', 'lunch', 'call'],
    ],
  ],
])('lists closures, absences and tasks of %s', (_, now, expected) => {
  // Two doctors, as a day with one gets no numbered hours.
  const doctors = [doctor('rana', [12, 13]), doctor('samer', [12, 13])];
  const listed = toAgendaRows(OTHERS, { axis, now, doctorsOn: () => doctors });
  expect(listed.map(nameOf)).toEqual(expected);
  // An absence since yesterday begins at midnight here, and yesterday gets no heading.
  const lateStart = listed.find((row) => row.type === 'item' && row.whole.id === 'late start');
  expect(lateStart).toMatchObject({ span: { start: { day: 0, hours: 0 }, end: dayTimeAt(0, 600) } });
});
