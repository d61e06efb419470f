/*
 * Checks the status rules against a fixed clock and a fresh database for each test. The same table
 * of dates runs through `getTreatmentStatus` and its SQL counterpart, so a change to one that is
 * not made to the other fails here. The later tests store one treatment, change its status and
 * read the row back, including the undo from `submitTreatmentStatus`.
 */
import { DAY_MS, HOUR_MS } from '@quorvelane/domain/durations';
import { sql } from 'kysely';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { Temporal } from '#/utils/plainDates';
import { openTestDatabase } from '#test/openTestDatabase';
import { TREATMENT_GONE_ERROR } from '../submitTreatment';
import { DATES_CHANGED_SINCE_ERROR, submitTreatmentStatus } from './submitTreatmentStatus';
import {
  applyTreatmentStatusChange,
  getTreatmentStatus,
  getTreatmentStatusQueryBoundary,
  TREATMENT_STATUS_VALUES,
  type TreatmentStatus,
  treatmentEndsAtFieldProps,
  treatmentStartsAtFieldProps,
  treatmentStatusesPredicate,
} from './treatmentStatus';

/**
 * The seconds and milliseconds are not zero, so that rounding down to the minute shows.
 */
const now = new Date('2026-03-05T10:15:42.123Z');
const [lastMonth, yesterday, tomorrow, nextWeek] = [-30, -1, 1, 7].map((days) =>
  new Date(now.getTime() + days * DAY_MS).toISOString(),
) as [string, string, string, string];

let db: Awaited<ReturnType<typeof openTestDatabase>>['db'];
beforeEach(async () => {
  // Just `Date` is faked; real timers keep running for the asynchronous database work.
  vi.useFakeTimers({ now, toFake: ['Date'] });
  ({ db } = await openTestDatabase());
});
afterEach(() => vi.useRealTimers());

/**
 * The cast allows a row with just these columns. The id 'a' is the one that the status changes
 * below refer to.
 */
const store = (starts_at: string | null, ends_at: string | null) =>
  db
    .insertInto('treatments')
    .values({ id: 'a', starts_at, ends_at } as never)
    .execute();

// The boundaries count as reached: a start at exactly `now` is ongoing, an end at exactly `now` is
// done. The end is checked before the start, so a treatment from tomorrow to yesterday is done.
it.each<[string | null, string | null, TreatmentStatus]>([
  [null, null, 'upcoming'],
  [null, tomorrow, 'ongoing'],
  [null, yesterday, 'done'],
  [tomorrow, yesterday, 'done'],
  [tomorrow, null, 'upcoming'],
  [tomorrow, nextWeek, 'upcoming'],
  [yesterday, null, 'ongoing'],
  [yesterday, tomorrow, 'ongoing'],
  [lastMonth, yesterday, 'done'],
  [now.toISOString(), null, 'ongoing'],
  [yesterday, now.toISOString(), 'done'],
])('a treatment from %s to %s is "%s", both in code and in queries', async (starts_at, ends_at, status) => {
  expect(getTreatmentStatus({ starts_at, ends_at }, now)).toBe(status);
  await store(starts_at, ends_at);
  const has = async (...statuses: TreatmentStatus[]) => {
    const found = db.selectFrom('treatments').where(treatmentStatusesPredicate(statuses, now.toISOString()));
    return (await found.select(sql`1`.as('one')).execute()).length > 0;
  };
  // Each status is queried alone, which shows that the three conditions never overlap for these
  // dates: exactly one finds the row.
  for (const other of TREATMENT_STATUS_VALUES) expect(await has(other), other).toBe(other === status);
  expect(await has(...TREATMENT_STATUS_VALUES)).toBe(true);
  // No statuses means no treatments, not an absent filter.
  expect(await has()).toBe(false);
});

it('ignores invalid dates', () => {
  // Both the empty string and 'soon' count as missing, which leaves a treatment without dates.
  expect(getTreatmentStatus({ starts_at: '', ends_at: 'soon' }, now)).toBe('upcoming');
  expect(getTreatmentStatus({ starts_at: new Date(yesterday) }, now)).toBe('ongoing');
});

it('rounds the time for live queries down to the minute', () => {
  expect(getTreatmentStatusQueryBoundary(now)).toBe('2026-03-05T10:15:00.000Z');
  // `setSeconds` changes a date in place, so the function must work on a copy; otherwise `now`
  // would have lost its 42 seconds.
  expect(now.getSeconds()).toBe(42);
});

it('includes the whole first and last day in a treatment', () => {
  const day = Temporal.PlainDate.from('2026-03-05');
  const [start, end] = [treatmentStartsAtFieldProps.parse(day), treatmentEndsAtFieldProps.parse(day)];
  // These are built in local time like the parsed values, so the test does not depend on the time
  // zone. Months count from 0, so 2 is March.
  expect([start, end]).toEqual([
    new Date(2026, 2, 5, 0, 0, 0).toISOString(),
    new Date(2026, 2, 5, 23, 59, 59).toISOString(),
  ]);
  expect(treatmentStartsAtFieldProps.format(start)?.equals(day)).toBe(true);
  expect(treatmentEndsAtFieldProps.format(end)?.equals(day)).toBe(true);
  expect(treatmentEndsAtFieldProps.parse(null)).toBeNull();
});

describe('changing the status to', () => {
  const anHourAgo = new Date(now.getTime() - HOUR_MS).toISOString();
  // The columns are the target, the stored start and end, then the expected start and end. For
  // "done" with a start next week, the start moves to an hour before `now`, so that it does not
  // fall after the new end. For "ongoing", the earlier of the start and `now` is kept: last month
  // stays, next week becomes `now`.
  it.each<[TreatmentStatus, string | null, string | null, string | null, string | null]>([
    ['ongoing', nextWeek, null, now.toISOString(), null],
    ['ongoing', lastMonth, yesterday, lastMonth, null],
    ['ongoing', null, null, now.toISOString(), null],
    ['done', null, null, null, now.toISOString()],
    ['done', lastMonth, nextWeek, lastMonth, now.toISOString()],
    ['done', nextWeek, null, anHourAgo, now.toISOString()],
    ['upcoming', lastMonth, yesterday, null, null],
  ])('%s, from %s to %s: from %s to %s', async (target, starts_at, ends_at, start, end) => {
    await store(starts_at, ends_at);
    // The start is passed in because the function does not read it from the row.
    expect(await applyTreatmentStatusChange(db, { id: 'a', starts_at }, target)).toBe(`treatment:marked_${target}`);
    const row = await db.selectFrom('treatments').selectAll().executeTakeFirstOrThrow();
    expect(row).toMatchObject({ starts_at: start, ends_at: end, updated_at: now.toISOString() });
    // This uses the faked clock by default, so a start or end written as `now` already counts as
    // reached.
    expect(getTreatmentStatus(row)).toBe(target);
  });

  it.each(TREATMENT_STATUS_VALUES)('%s can be taken back, unless the dates were changed since', async (target) => {
    // These dates are already "ongoing", but choosing that again still clears the end. All three
    // targets therefore change the dates, as the check below needs.
    await store(lastMonth, nextWeek);
    const dates = () => db.selectFrom('treatments').select(['starts_at', 'ends_at']).executeTakeFirst();
    const { takeBack } = await submitTreatmentStatus(db, 'a', target);
    expect(await dates()).not.toEqual({ starts_at: lastMonth, ends_at: nextWeek });
    // A colleague's note doesn't matter.
    await db.updateTable('treatments').set({ notes: 'لون A2', updated_at: tomorrow }).execute();
    await takeBack();
    expect(await dates()).toEqual({ starts_at: lastMonth, ends_at: nextWeek });

    const second = await submitTreatmentStatus(db, 'a', target);
    // Yesterday differs from whatever end the change wrote: null for "upcoming" and "ongoing",
    // `now` for "done".
    await db.updateTable('treatments').set({ ends_at: yesterday }).execute();
    const byColleague = await dates();
    await expect(second.takeBack()).rejects.toThrow(DATES_CHANGED_SINCE_ERROR);
    expect(await dates()).toEqual(byColleague);
    // With the row gone, reading the dates fails first, so the error differs from the one above.
    await db.deleteFrom('treatments').execute();
    await expect(second.takeBack()).rejects.toThrow(TREATMENT_GONE_ERROR);
  });

  it('an unknown one does nothing', async () => {
    await store(yesterday, null);
    expect(await applyTreatmentStatusChange(db, { id: 'a' }, 'lost' as TreatmentStatus)).toBeNull();
    // `updated_at` is still null, so no update ran at all.
    expect(await db.selectFrom('treatments').select('updated_at').execute()).toEqual([{ updated_at: null }]);
  });
});
