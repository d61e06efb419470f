/*
 * Checks `changeWeek` on a week with two periods on Sunday and one on Monday, by writing its
 * result as short texts. The cases share `days`, which works because a change returns new objects
 * and leaves its input as it was. Identity is tested with `toBe` besides the content, since the
 * calendar leaves the form alone when it gets the same week back.
 */
import { expect, it } from 'vitest';
import { beginAt, type DayTimeSpan } from '#/components/calendar/dayTime';
import { parsePlainTime } from '#/records/schedules/week/scheduleWeek';
import { orgSubject, weekToRows } from '#/records/schedules/week/weekRows';
import { formValuesToSpans } from '#/records/schedules/week/weekSpans';
import { hoursRows } from '#test/hoursRows';
import { changeWeek } from './changeWeek';

/**
 * Each text serves as the period's id as well, so it can be passed to `drawn` and `changeWeek` and
 * also be expected in the output.
 */
const MORNING = 'sunday 09:00-12:00';
const EVENING = 'sunday 16:00-20:00';
const LATE = 'monday 20:00-23:59';
const { days } = orgSubject(hoursRows(MORNING, EVENING, LATE));

/**
 * Days count from Saturday as 0, so 1 is Sunday and 3 is Tuesday.
 */
const time = (day: number, hours: number, minutes = 0) => ({ day, hours, minutes });
const drawn = (id: string) => formValuesToSpans({ days }).find((span) => span.id === id) as DayTimeSpan;
const write = (week: typeof days) =>
  weekToRows({ days: week }).map(
    ({ day_of_week, starts_at, ends_at }) => `${day_of_week} ${starts_at.slice(0, 5)}-${ends_at.slice(0, 5)}`,
  );

// Each row holds a title, the replaced period's id, the new spans and the expected week. Moving
// 09:00-12:00 to 14:00 gives 14:00-17:00, which joins 16:00-20:00 into 14:00-20:00. Monday's
// 20:00-23:59 counts as four full hours, so it ends at 22:00 when begun at 18:00.
it.each<[string, string | undefined, DayTimeSpan[], string[]]>([
  [
    'moves a period to another day',
    MORNING,
    [beginAt(drawn(MORNING), time(3, 10))],
    [EVENING, LATE, 'tuesday 10:00-13:00'],
  ],
  ['joins what comes to overlap', MORNING, [beginAt(drawn(MORNING), time(1, 14))], ['sunday 14:00-20:00', LATE]],
  ['joins what comes to touch', MORNING, [{ ...drawn(MORNING), end: time(1, 16) }], ['sunday 09:00-20:00', LATE]],
  [
    'keeps the length of what ended at midnight',
    LATE,
    [beginAt(drawn(LATE), time(2, 18))],
    [MORNING, EVENING, 'monday 18:00-22:00'],
  ],
  [
    'keeps an end at midnight',
    LATE,
    [{ ...drawn(LATE), start: time(2, 18) }],
    [MORNING, EVENING, 'monday 18:00-23:59'],
  ],
  ['deletes a period', LATE, [], [MORNING, EVENING]],
  [
    'adds the same hours to several days',
    undefined,
    [1, 4].map((day) => ({ start: time(day, 12), end: time(day, 13) })),
    ['sunday 09:00-13:00', EVENING, LATE, 'wednesday 12:00-13:00'],
  ],
])('%s', (_, id, spans, expected) => {
  const changed = changeWeek(days, { id, spans });
  expect(write(changed)).toEqual(expected);
  // The status follows the periods, and untouched days stay the same objects.
  for (const { status, segments } of changed) expect(status).toBe(segments.length > 0 ? 'open' : 'closed');
  // No case touches Friday.
  expect(changed[6]).toBe(days[6]);
});

it.each<[string, string, DayTimeSpan[]]>([
  ['an end before the start', MORNING, [{ ...drawn(MORNING), end: time(1, 8) }]],
  ['a period that stays where it is', LATE, [drawn(LATE)]],
  ['a period that a colleague has deleted meanwhile', 'gone', [drawn(MORNING)]],
])('changes nothing by %s', (_, id, spans) => {
  // Identity matters here: an equal copy would make the calendar change the form and add a step of
  // undo with no effect.
  expect(changeWeek(days, { id, spans })).toBe(days);
});

it('gives a merged period the id of the dragged one, so that dragging can go on', () => {
  // The evening's four hours become 11:00-15:00 and overlap the morning, giving 09:00-15:00. Under
  // the morning's id, the next move of the drag would look for a period that is gone and do
  // nothing.
  const [, sunday] = changeWeek(days, { id: EVENING, spans: [beginAt(drawn(EVENING), time(1, 11))] });
  expect(sunday?.segments.map(({ id }) => id)).toEqual([EVENING]);
});

it('leaves unfinished periods on other days alone', () => {
  // This period has a start but no end, as while somebody is typing.
  const typed = days.map((day) =>
    day.day === 'friday' ? { ...day, segments: [{ id: 'typed', start: parsePlainTime('10:00') }] } : day,
  );
  // Deleting Monday's period must not rebuild Friday, as a rebuilt day is made of whole segments.
  expect(changeWeek(typed, { id: LATE })[6]).toBe(typed[6]);
});
