/*
 * Tests the life of a week's hours: typed into the form, validated, turned into rows, read back,
 * and drawn as blocks of the calendar. Small helpers write periods, weeks and blocks as short
 * text, so that a case states its input and result in a line. The tables then run such cases
 * through the real functions without a database. The week begins on Saturday here, so Sunday is
 * day 1 and Friday day 6.
 */
import { expect, it } from 'vitest';
import type { DayTimeSpan } from '#/components/calendar/dayTime';
import { nextSegmentDefault, normalizeDaySegments, periodsForNewlyOpenedDay, segmentsEqual } from './daySegments';
import {
  closedWeek,
  defaultScheduleFormValues,
  parsePlainTime,
  presetScheduleFormValues,
  type ScheduleFormValues,
  type ScheduleSegment,
} from './scheduleWeek';
import { validateScheduleForm, validateSchedulesForm } from './validateSchedules';
import { formValuesToRows, memberSubject, orgStoredSubject, orgSubject } from './weekRows';
import { formValuesToSpans, spansToDaySegments } from './weekSpans';

/** "09:00-12:00"; a time may be missing. Each has its own text as its id. */
const segments = (...periods: string[]): ScheduleSegment[] =>
  periods.map((id) => {
    // An empty part gives a missing time: "09:00-" has no end, and "-" has neither start nor end.
    const [start, end] = id.split('-').map(parsePlainTime);
    return { id, start, end };
  });
/**
 * A missing time is written as nothing, so an unfinished period comes out as "09:00-" again.
 */
const write = (periods: readonly ScheduleSegment[]) =>
  periods.map(({ start, end }) => [start, end].map((time) => time?.toString().slice(0, 5)).join('-'));

/** A week whose days are closed but for those named. */
const weekOf = (open: Partial<Record<string, string[]>>): ScheduleFormValues => ({
  days: closedWeek().map((closed) => {
    const periods = open[closed.day];
    // An empty list still opens the day, which gives an open day without periods; a day that isn't
    // named stays closed.
    return periods ? { ...closed, status: 'open', segments: segments(...periods) } : closed;
  }),
});
/**
 * Periods left in a closed day are written without its name, so an expected empty list also proves
 * that closed days hold none.
 */
const writeWeek = ({ days }: ScheduleFormValues) =>
  days.flatMap(({ day, status, segments: periods }) =>
    status === 'open' ? [`${day} ${write(periods).join(' ')}`] : write(periods),
  );

const MISSING = 'مطلوب';
const TOO_EARLY = 'وقت النهاية يجب أن يكون بعد وقت البداية';
const NO_PERIOD = 'يجب تحديد فترة دوام واحدة على الأقل';

// Each case gives the typed periods of Sunday, the errors by their path within that day, and the
// periods that are stored. Overlapping periods are no error: 12:00-14:00, 09:00-12:30 and
// 13:00-13:30 are stored as 09:00-14:00. Touching ones are joined too, while a gap of one minute
// keeps them apart. Storing doesn't depend on validation, so a usable period is kept beside a
// wrong one.
it.each<[name: string, typed: string[], errors: Record<string, string>, stored: string[]]>([
  ['a day with a break', ['09:00-13:00', '16:00-20:00'], {}, ['09:00-13:00', '16:00-20:00']],
  ['periods out of order', ['16:00-20:00', '09:00-13:00'], {}, ['09:00-13:00', '16:00-20:00']],
  ['periods that overlap', ['12:00-14:00', '09:00-12:30', '13:00-13:30'], {}, ['09:00-14:00']],
  ['periods that touch', ['09:00-12:00', '12:00-14:00'], {}, ['09:00-14:00']],
  ['periods a minute apart', ['09:00-12:00', '12:01-14:00'], {}, ['09:00-12:00', '12:01-14:00']],
  ['the same period twice', ['09:00-12:00', '09:00-12:00'], {}, ['09:00-12:00']],
  ['the whole day', ['00:00-23:59'], {}, ['00:00-23:59']],
  ['a night in two parts', ['00:00-02:00', '20:00-23:59'], {}, ['00:00-02:00', '20:00-23:59']],
  ['a night past midnight', ['20:00-02:00'], { 'segments[0].end': TOO_EARLY, status: NO_PERIOD }, []],
  ['an end at midnight', ['16:00-00:00'], { 'segments[0].end': TOO_EARLY, status: NO_PERIOD }, []],
  ['a period without length', ['09:00-09:00'], { 'segments[0].end': TOO_EARLY, status: NO_PERIOD }, []],
  ['one wrong period of two', ['09:00-12:00', '14:00-13:00'], { 'segments[1].end': TOO_EARLY }, ['09:00-12:00']],
  ['a period without its end', ['09:00-'], { 'segments[0].end': MISSING, status: NO_PERIOD }, []],
  [
    'a period that was only added',
    ['09:00-12:00', '-'],
    { 'segments[1].start': MISSING, 'segments[1].end': MISSING },
    ['09:00-12:00'],
  ],
  ['no period', [], { status: NO_PERIOD }, []],
])('validates and stores %s', (_, typed, errors, stored) => {
  const week = weekOf({ sunday: typed });
  const named = Object.entries(errors).map(([field, error]) => [`days[1].${field}`, error]);
  expect(validateScheduleForm(week)).toEqual(Object.fromEntries(named));

  const rows = formValuesToRows(week, 'clinic');
  // The pattern adds seconds to both times: 09:00-13:00 is expected as 09:00:00-13:00:00.
  expect(rows.map(({ starts_at, ends_at }) => `${starts_at}-${ends_at}`)).toEqual(
    stored.map((period) => period.replace(/\d\d:\d\d/g, '$&:00')),
  );
  for (const row of rows) expect(row).toMatchObject({ organization_id: 'clinic', day_of_week: 'sunday' });

  // What was stored is read, drawn and stored again as it is.
  const read = orgStoredSubject(rows);
  // `orgStoredSubject` leaves a clinic without rows empty. `orgSubject` would bring in the
  // proposed week, and the cases that store nothing would fail here.
  expect(formValuesToRows(read, 'clinic')).toEqual(rows);
  // An end of 23:59 is drawn as the next midnight and read back as 23:59, so the whole day
  // survives the way through the grid.
  expect(spansToDaySegments(formValuesToSpans(read), 1)).toEqual(read.days[1]?.segments);
});

// The later period is listed first on purpose: the id follows the earliest start, not the place in
// the list.
it('keeps the id of the earliest of the periods that become one', () => {
  expect(normalizeDaySegments(segments('12:00-14:00', '09:00-12:00')).map(({ id }) => id)).toEqual(['09:00-12:00']);
});

it('stores no id twice', () => {
  // Both periods have the same text and so the same id. The first row keeps it, the second needs a
  // new one.
  const rows = formValuesToRows(weekOf({ sunday: ['09:00-12:00'], monday: ['09:00-12:00'] }), 'clinic');
  expect(rows[0]?.id).toBe('09:00-12:00');
  expect(rows[1]?.id).toMatch(/^[\da-f-]{36}$/);
});

it('neither validates nor stores the periods of a closed day', () => {
  // Saturday is the first day. One of its periods is wrong and the other is usable, so a closed
  // day that was still read would show up in the errors or in the rows.
  const [day, ...others] = weekOf({ saturday: ['14:00-13:00', '15:00-16:00'] }).days;
  const week = { days: [{ ...day, status: 'closed' }, ...others] } as ScheduleFormValues;
  expect(validateScheduleForm(week)).toEqual({});
  expect(formValuesToRows(week, 'clinic')).toEqual([]);
});

// Both members have the same wrong Friday, open but without periods. The index in the path counts
// all subjects, so the second keeps 1 although the first is skipped.
it('puts the subject into the path of an error, and ignores members who follow the clinic', () => {
  const wrong = weekOf({ friday: [] });
  const subjects = [
    { ...wrong, memberId: 'sami', followsClinic: true },
    { ...wrong, memberId: 'lina', followsClinic: false },
  ];
  expect(validateSchedulesForm({ subjects })).toEqual({ 'subjects[1].days[6].status': NO_PERIOD });
});

const row = (day_of_week: string | null, starts_at: string | null, ends_at: string | null) => ({
  ...{ id: `${day_of_week} ${starts_at}`, day_of_week, starts_at, ends_at },
});

// The last three columns are the clinic as edited, the clinic as stored, and the member. Without
// rows the editor alone gets a proposal, Saturday from nine to five. Seconds are dropped, so
// 12:00:59 counts as 12:00 and the two Sunday rows become one period. Among the useless rows,
// "Friday" fails because names of days are compared exactly, and 22:00 to 02:00 because it ends
// before it begins.
it.each([
  ['no rows', [], ['saturday 09:00-17:00'], [], []],
  [
    'rows that overlap, with seconds',
    [row('sunday', '12:00', '14:00'), row('sunday', '09:00:30', '12:00:59')],
    ...Array(3).fill(['sunday 09:00-14:00']),
  ],
  [
    'rows that say nothing',
    [
      row(null, '09:00:00', '12:00:00'),
      row('sunday', null, '12:00:00'),
      row('monday', '09:00:00', 'noon'),
      row('Friday', '09:00:00', '12:00:00'),
      row('friday', '22:00:00', '02:00:00'),
    ],
    ...Array(3).fill([]),
  ],
])('reads %s: what is edited and what is stored of a clinic, and what of a member', (_, rows, edited, stored, own) => {
  expect(writeWeek(orgSubject(rows))).toEqual(edited);
  expect(writeWeek(orgStoredSubject(rows))).toEqual(stored);
  const member = memberSubject('lina', rows);
  expect(writeWeek(member)).toEqual(own);
  // The number of rows decides, not their use: a member with nothing but unreadable rows has a
  // closed week and doesn't follow the clinic.
  expect(member.followsClinic).toBe(rows.length === 0);
});

it('proposes the shifts of a preset on its working days', () => {
  const shifts = [
    { start: '09:00', end: '13:00' },
    { start: '16:00', end: '20:00' },
  ];
  // The working days are given out of order, and the week still lists Sunday before Thursday.
  const week = presetScheduleFormValues({ workingDays: ['thursday', 'sunday'], shifts });
  expect(writeWeek(week)).toEqual(['sunday 09:00-13:00 16:00-20:00', 'thursday 09:00-13:00 16:00-20:00']);
  // Two days with two shifts each make four periods, and each needs an id of its own.
  expect(new Set(formValuesToRows(week, 'clinic').map(({ id }) => id)).size).toBe(4);
  expect(() =>
    presetScheduleFormValues({ workingDays: ['sunday'], shifts: [{ start: 'nine', end: '13:00' }] }),
  ).toThrow();
});

/** "1 09:00 – 2 00:00": from nine on Sunday until midnight. */
const span = (text: string): DayTimeSpan => {
  const [start, end] = text.split(' – ').map((time) => {
    // "1 09:00" is split at the space and the colon into 1, 9 and 0.
    const [day = 0, hours = 0, minutes = 0] = time.split(/[ :]/).map(Number);
    return { day, hours, minutes };
  });
  if (!start || !end) throw new Error(text);
  return { id: text, start, end };
};

// A block counts for the day on which it begins and is cut at that day's end. From Sunday's
// midnight, Monday 02:00 is minute 1560; it is capped at 1439, which is 23:59. The part after
// midnight goes to no day, so a block that began on Saturday gives Sunday nothing.
it.each([
  ['a period', '1 09:00 – 1 12:30', ['09:00-12:30']],
  ['the whole day', '1 00:00 – 2 00:00', ['00:00-23:59']],
  ['a night past midnight, as far as the day goes', '1 20:00 – 2 02:00', ['20:00-23:59']],
  ['days on end', '1 20:00 – 4 02:00', ['20:00-23:59']],
  ['what began the day before', '0 20:00 – 1 02:00', []],
  ['nothing', '1 09:00 – 1 09:00', []],
])('reads a block of the grid: %s', (_, drawn, periods) => {
  // The second block begins on day 3 and must not turn up among the periods of day 1.
  expect(write(spansToDaySegments([span(drawn), span('3 08:00 – 3 10:00')], 1))).toEqual(periods);
});

it('draws a period that ends at 23:59 until midnight, and leaves out unfinished ones', () => {
  const week = weekOf({ sunday: ['16:00-23:59', '14:00-13:00', '09:00-'] });
  // The helper uses its text as the id, so the period's own id is put back for the comparison.
  expect(formValuesToSpans(week)).toEqual([{ ...span('1 16:00 – 2 00:00'), id: '16:00-23:59', meta: {} }]);
});

// The last period in the list counts, not the latest: after 16:00-18:00 and 09:00-14:00 comes
// 15:00-16:00. After 22:30 the new period is cut at 23:59; after 23:30 an hour's pause leaves no
// room, so it starts at nine again.
it.each([
  ['an hour after the last one listed', ['16:00-18:00', '09:00-14:00'], '15:00-16:00'],
  ['from nine where there is none', [], '09:00-10:00'],
  ['from nine while the last has no end', ['16:00-'], '09:00-10:00'],
  ['until the day is over', ['16:00-22:30'], '23:30-23:59'],
  ['from nine where the day is over', ['16:00-23:30'], '09:00-10:00'],
])('adds a period %s', (_, periods, added) => {
  expect(write([nextSegmentDefault(segments(...periods))])).toEqual([added]);
});

// The search goes backwards from Sunday through Saturday and Friday to Thursday, so Thursday is
// nearer than Monday. Unfinished periods aren't copied, and a day with no others is passed over.
// Sunday's own hours don't count.
it.each([
  ['the day before', { saturday: ['08:00-12:00', '16:00-20:00'], monday: ['10:00-11:00'] }, '08:00-12:00 16:00-20:00'],
  [
    'the nearest one, back past Saturday',
    { monday: ['10:00-11:00'], thursday: ['09:00-12:00', '13:00-'] },
    '09:00-12:00',
  ],
  ['nobody, but from nine to five', { sunday: ['10:00-11:00'], friday: ['09:00-'] }, '09:00-17:00'],
])('opens Sunday with the hours of %s', (_, open, expected) => {
  const periods = periodsForNewlyOpenedDay(weekOf(open).days, 1);
  expect(write(periods).join(' ')).toBe(expected);
  // The helper's ids are the texts of the periods, so this proves that copied periods get new ids.
  for (const { id } of periods) expect(id).toMatch(/^[\da-f-]{36}$/);
});

it('compares the times of periods, not their ids', () => {
  // The first proposed day is Saturday, from nine to five.
  const [proposed] = defaultScheduleFormValues().days;
  expect(segmentsEqual(proposed?.segments ?? [], segments('09:00-17:00'))).toBe(true);
  expect(segmentsEqual(segments('09:00-'), segments('09:00-17:00'))).toBe(false);
  // The order counts: the same two periods listed the other way round are not equal.
  expect(segmentsEqual(segments('09:00-12:00', '13:00-14:00'), segments('13:00-14:00', '09:00-12:00'))).toBe(false);
});
