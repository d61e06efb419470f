/*
 * Tests the searches for free times in two ways. Fixed examples pin down gaps, margins, limits,
 * night shifts, scores and days on which the clocks change. After them, seeded random schedules in
 * several time zones are searched, and the results are compared with `evaluateSlot`, which judges
 * one time at a time. The two must agree, because the searches work on precomputed gaps and partly
 * report zero warnings without evaluating the slot.
 */
import { DAY_MS, HOUR_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import { describe, expect, it } from 'vitest';
import { dayBounds, localDayOf } from '#/records/schedules/openWindows';
import { daily, testSchedule } from '#test/testSchedule';
import { dayPeriodMinutes } from './dayPeriods';
import { evaluateSlot } from './rules';
import type { SchedulingContext, SlotSuggestion } from './schedulingContext';
import {
  findAlternatives,
  localMinuteOfDay,
  scoreSlot,
  suggestDaysAtTime,
  suggestSlots,
  suggestTimesOnDay,
} from './suggestSlots';

const { at, blocked, booked, candidate, context, read } = testSchedule('Asia/Damascus');
const starts = (suggestions: readonly SlotSuggestion[]) => suggestions.map(({ start }) => read(start));
const saturday = { anchorDay: '2027-03-06' };
const week = { ...saturday, daysAfter: 7 };
const slot = candidate('2027-03-06');
const morning = { patient: dayPeriodMinutes('morning') };

describe('around an appointment at ten', () => {
  const busy = context({ appointments: [booked('2027-03-06 10:00')] });

  it('offers the beginnings of the gaps instead', () => {
    // The appointment splits the day into two gaps. Only their beginnings are offered, so twelve
    // o'clock is left out although it is free.
    expect(starts(findAlternatives(slot, busy, { window: saturday }))).toEqual([
      '2027-03-06 09:00',
      '2027-03-06 11:00',
    ]);
    // Gaps are taken in the order of time until the limit is reached, so the third one comes from
    // the next day.
    expect(starts(findAlternatives(slot, busy, { window: week, limit: 3 }))).toEqual([
      '2027-03-06 09:00',
      '2027-03-06 11:00',
      '2027-03-07 09:00',
    ]);
  });

  it('suggests the best hour of each day, and the best days', () => {
    expect(starts(suggestSlots(slot, busy, { window: saturday, preferred: morning }))).toEqual(['2027-03-06 09:00']);
    const noon = { doctor: dayPeriodMinutes('noon') };
    // Every day has a free noon with the same bonus. Each day of waiting costs points, so the
    // limit of two keeps the earliest two days.
    expect(starts(suggestSlots(slot, busy, { window: week, preferred: noon, limit: 2 }))).toEqual([
      '2027-03-06 12:00',
      '2027-03-07 12:00',
    ]);
  });

  it('keeps the margin of a chair', () => {
    const onChair = context({ appointments: [booked('2027-03-06 09:00', 60, { chairId: 'chair', doctorId: null })] });
    const patient = candidate('2027-03-06', 60, { chairId: 'chair' });
    // The chair is taken until 10:00 and its margin lasts until 10:10. The whole hour at 10:00
    // falls into the margin, which leaves 11:00; in steps of five minutes, 10:10 itself is found.
    expect(starts(suggestSlots(patient, onChair, { window: saturday }))).toEqual(['2027-03-06 11:00']);
    expect(starts(suggestTimesOnDay(patient, onChair, at('2027-03-06 15:00'), { stepMinutes: 5, limit: 1 }))).toEqual([
      '2027-03-06 10:10',
    ]);
  });

  it('finds the days on which a time is free', () => {
    // Ten o'clock is taken on the 6th, so the list starts with the 7th, and the limit ends it on
    // the 12th.
    expect(starts(suggestDaysAtTime(slot, busy, 10 * 60, { window: week, limit: 6 }))).toEqual(
      ['07', '08', '09', '10', '11', '12'].map((day) => `2027-03-${day} 10:00`),
    );
    const withBreak = context({ workSchedules: daily('09:00-12:00', '13:00-17:00') });
    expect(suggestDaysAtTime(slot, withBreak, 12 * 60, { window: week })).toEqual([]);
    expect(suggestDaysAtTime(slot, busy, Number.NaN, { window: week })).toEqual([]);
  });
});

it('suggests no times that are past, and none for an appointment without a duration', () => {
  const now = context({ now: at('2027-03-06 10:20') });
  // The gap begins now, at 10:20. Whole hours have to wait until 11:00, while the alternatives
  // start with the gap itself.
  expect(starts(suggestSlots(slot, now, { window: saturday }))).toEqual(['2027-03-06 11:00']);
  expect(starts(findAlternatives(slot, now, { window: saturday }))).toEqual(['2027-03-06 10:20']);
  // One candidate has no length, and one context has its present after the whole of Saturday. Each
  // alone must leave every search empty.
  const [none, past] = [candidate('2027-03-06', 0), context({ now: at('2027-03-07') })];
  for (const search of [suggestSlots, findAlternatives]) {
    expect([search(none, now, { window: week }), search(slot, past, { window: saturday })]).toEqual([[], []]);
  }
  expect([suggestTimesOnDay(none, now, at('2027-03-06')), suggestTimesOnDay(slot, past, at('2027-03-06'))]).toEqual([
    [],
    [],
  ]);
  expect(suggestDaysAtTime(slot, past, 600, { window: saturday })).toEqual([]);
});

it('searches two weeks from its own day, unless told otherwise', () => {
  // The block covers the 6th to the 19th. The 20th is still found by default, so the search
  // reaches fourteen days past the anchor day; with thirteen it ends on the 19th and finds
  // nothing.
  const closed = context({ blockedTimes: [blocked('2027-03-06', 14 * 24 * 60, { isAllDay: true })] });
  expect(starts(findAlternatives(slot, closed))).toEqual(['2027-03-20 09:00']);
  expect(findAlternatives(slot, closed, { window: { daysAfter: 13 } })).toEqual([]);
  expect(starts(findAlternatives(slot, closed, { window: { ...saturday, daysBefore: 1 } }))).toEqual([
    '2027-03-05 09:00',
  ]);
});

it('suggests times across midnight in a night shift', () => {
  const nights = context({ workSchedules: daily('00:00-02:00', '22:00-23:59') });
  const long = candidate('2027-03-06', 90);
  // A slot at 23:30 runs into the next day. A window of Saturday alone ends at midnight and cannot
  // hold it, but a window of a week can.
  expect(starts(suggestDaysAtTime(slot, nights, 23 * 60 + 30, { window: saturday, limit: 1 }))).toEqual([]);
  expect(starts(suggestDaysAtTime(slot, nights, 23 * 60 + 30, { window: week, limit: 1 }))).toEqual([
    '2027-03-06 23:30',
  ]);
  // The slot at 23:00 ends at 00:30 on the next day and is allowed, since only the start must lie
  // on the day. 01:00 is missing because ninety minutes from then would pass the closing time at
  // 02:00.
  expect(starts(suggestTimesOnDay(long, nights, at('2027-03-06')))).toEqual([
    '2027-03-06 00:00',
    '2027-03-06 22:00',
    '2027-03-06 23:00',
  ]);
});

it.each([
  ['Africa/Cairo', '2027-04-28', ['28', '29', '30', '01']],
  ['Africa/Cairo', '2027-10-27', ['27', '28', '29', '30']],
  ['Asia/Beirut', '2027-03-26', ['26', '27', '28', '29']],
  ['Asia/Hebron', '2027-03-26', ['26', '27', '28', '29']],
])('suggests each day once when the clocks change: %s from %s on', (zone, anchorDay, days) => {
  const there = testSchedule(zone);
  const around = { window: { anchorDay, daysAfter: 3 } };
  // Without working hours the clinic is always open, so times right beside midnight, where a day
  // may be one hour shorter or longer, are searched as well.
  for (const given of [there.context(), there.context({ workSchedules: [] })]) {
    const suggested = suggestSlots(there.candidate(anchorDay), given, around);
    expect(suggested.map(({ start }) => there.read(start).slice(8, 10))).toEqual(days);
  }
});

it('keeps a set time as the clocks show it, also on the day on which they change', () => {
  const there = testSchedule('Asia/Hebron');
  const window = { anchorDay: '2027-03-26', daysAfter: 2 };
  const found = suggestDaysAtTime(there.candidate('2027-03-26'), there.context(), 10 * 60, { window });
  expect(found.map(({ start }) => there.read(start))).toEqual([
    '2027-03-26 10:00',
    '2027-03-27 10:00',
    '2027-03-28 10:00',
  ]);
});

it('weighs what is preferred against waiting and warnings', () => {
  const zone = 'Asia/Damascus';
  const [range, start] = [at('2027-03-06'), at('2027-03-08 06:00')];
  const both = { patient: dayPeriodMinutes('morning'), doctor: dayPeriodMinutes('morning') };
  // The start is 2.25 days after the beginning of the range, which costs 2.25 × 12 = 27 points.
  // Both preferences match, so 200 − 27 = 173.
  expect(scoreSlot(start, 0, range, zone, both)).toBe(173);
  // Dawn ends at minute 360, and six o'clock is minute 360, so there is no bonus. Two warnings
  // cost 120: −27 − 120 = −147.
  expect(scoreSlot(start, 2, range, zone, { patient: dayPeriodMinutes('dawn'), doctor: null })).toBe(-147);
  // A start before the range costs nothing and earns nothing.
  expect(scoreSlot(range, 0, start, zone)).toBe(0);
});

it('counts the minutes that have passed since midnight, also on the day on which the clocks change', () => {
  // One hour is skipped in the night before, so at eleven by the clock only ten hours have passed.
  expect(localMinuteOfDay(testSchedule('Asia/Hebron').at('2027-03-27 11:00'), 'Asia/Hebron')).toBe(600);
});

/** Random numbers that are the same in every run. */
const dice = (seed: number) => {
  let state = seed;
  const roll = (sides: number) => {
    // The state stays between 1 and the modulus minus 1, since the modulus is prime and the seeds
    // start at 1; a seed of 0 would give nothing but zeros. The products stay well within the
    // exact integers of a number.
    state = (state * 48271) % 2147483647;
    return state % sides;
  };
  return { roll, of: <Item>(items: readonly Item[]) => items[roll(items.length)] as Item };
};

describe.each([
  ['Asia/Damascus', '2027-03-06'],
  ['Africa/Cairo', '2027-04-28'],
  ['Africa/Cairo', '2027-10-26'],
  ['Asia/Beirut', '2027-03-26'],
  ['Asia/Beirut', '2027-10-28'],
  ['Asia/Hebron', '2027-03-25'],
])('in %s from %s on', (zone, anchorDay) => {
  const schedule = testSchedule(zone);
  const from = schedule.at(anchorDay);
  const window = { anchorDay, daysAfter: 4 };

  // Each roll advances the same state, so adding, removing or reordering one changes everything
  // drawn after it for that seed.
  const randomContext = (seed: number): [SchedulingContext, ReturnType<typeof candidate>] => {
    const { roll, of } = dice(seed);
    // Times lie on a grid of five minutes across six days, one more than the window covers, so
    // some data falls outside the search.
    const time = () => from + roll(6 * 24 * 12) * 5 * MINUTE_MS;
    const span = (hours: number) => {
      const startsAt = time();
      // The length can be zero; with two hours given, it is at most 115 minutes.
      return { startsAt, endsAt: startsAt + roll(hours * 12) * 5 * MINUTE_MS };
    };
    const many = <Item>(most: number, make: (index: number) => Item) =>
      Array.from({ length: roll(most + 1) }, (_, index) => make(index));
    // The choices include hours that meet at midnight, two ranges that touch at 12:45, and no
    // hours at all.
    const weekly = () =>
      of([
        daily('09:00-17:00'),
        daily('00:00-02:00', '09:00-13:00', '16:00-23:59'),
        daily('07:15-12:45', '12:45-20:00'),
        daily('00:00-23:59'),
        [],
      ]);
    const ids = {
      doctorId: () => of(['lina', 'sami', null]),
      chairId: () => of(['1', '2', null]),
      patientId: () => of(['rana', 'omar', null]),
    };
    const prayers = many(4, () => {
      const startsAt = time();
      return { kind: 'asr' as const, startsAt, endsAt: startsAt + 30 * MINUTE_MS };
    });
    // Edge cases are drawn on purpose: canceled appointments, archived chairs, a negative margin,
    // and a present that can lie up to three days before or almost three days after the first
    // midnight.
    const given = schedule.context({
      appointments: many(40, (index) => ({
        id: `${index}`,
        ...span(2),
        canceledAt: of([null, null, '2027']),
        doctorId: ids.doctorId(),
        chairId: ids.chairId(),
        patientId: ids.patientId(),
      })),
      blockedTimes: many(3, (index) => ({
        id: `${index}`,
        ...span(30),
        memberId: of(['lina', null]),
        isAllDay: of([true, false, false]),
        reason: null,
      })),
      workSchedules: weekly(),
      memberWorkSchedules: weekly().map((hours) => ({ ...hours, memberId: 'lina' })),
      externalCommitments: daily('12:00-14:00').map((hours) => ({ ...hours, userId: 'lina' })),
      doctorUserId: of(['lina', null]),
      externalEvents: many(4, (index) => ({ id: `${index}`, ...span(5), busy: of([true, false]) })),
      chairs: many(3, () => ({ archivedAt: of([null, null, '2027']) })),
      bufferMinutes: of([0, 10, -5]),
      now: time() - 3 * DAY_MS,
      considerations: {
        prayerTimes: of([true, false]),
        chairOccupancy: of([true, true, false]),
        memberSchedule: of([true, false]),
      },
      // The same blocks are returned whatever range is asked for, so callers must cope with blocks
      // outside of it.
      prayerBlocks: () => prayers,
    });
    // Lengths run from 5 to 150 minutes. The excluded id `1` matches the second appointment if
    // there is one.
    const slot = schedule.candidate(anchorDay, (1 + roll(30)) * 5, {
      doctorId: ids.doctorId(),
      chairId: ids.chairId(),
      patientId: ids.patientId(),
      excludeAppointmentId: of(['1', null]),
    });
    return [given, slot];
  };

  it('finds exactly the times without conflicts', () => {
    for (let seed = 1; seed <= 15; seed += 1) {
      const [given, slot] = randomContext(seed);
      const length = slot.endsAt - slot.startsAt;
      const isFree = (start: number) =>
        evaluateSlot({ ...slot, startsAt: start, endsAt: start + length }, given).length === 0;
      // The two extra hours keep each instant inside its day when the clocks change: after a day
      // of 25 hours, a plain multiple of 24 would still fall on the day before.
      const days = Array.from({ length: 5 }, (_, index) =>
        dayBounds(localDayOf(from + (index * 24 + 2) * HOUR_MS, zone), zone),
      );

      const others = [
        ...suggestSlots(slot, given, { window, limit: 100, preferred: morning }),
        ...suggestDaysAtTime(slot, given, 10 * 60, { window, limit: 100 }),
        ...findAlternatives(slot, given, { window, limit: 100 }),
      ];
      // These searches may leave free times out, so it is only checked that whatever they return
      // has no conflict.
      expect(others.filter(({ start, warningCount }) => warningCount > 0 || !isFree(start))).toEqual([]);

      // The limit is far above the hundred quarter hours of the longest day, so nothing is cut off
      // and the list can be compared as a whole.
      const onDays = days.flatMap((day) => suggestTimesOnDay(slot, given, day.start, { stepMinutes: 15, limit: 1000 }));
      const free = days.flatMap((day) => {
        // A grid of quarter hours over the real length of the day: 92, 96 or 100 starts.
        const grid = Array.from({ length: (day.end - day.start) / 900_000 }, (_, index) => day.start + index * 900_000);
        return grid.filter(isFree);
      });
      // Equality works in both directions: no conflicting time is suggested and no free one is
      // missed.
      expect(onDays.map(({ start }) => start)).toEqual(free);
    }
  });
});
