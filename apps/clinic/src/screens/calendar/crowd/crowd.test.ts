/*
 * Checks how visits become a usual crowd, how single dates raise it, and how many days then fit
 * into a width. The visits come from `dayOf`, whose days are full in a known way, so that each
 * expected number can be counted by hand.
 */
import { expect, it, onTestFinished } from 'vitest';
import { moveLocalTime } from '#/device/localTime/localClock';
import { restoreClock } from '#test/restoreClock';
import { defaultFormValues } from '../filters/calendarFilters';
import { autoColumnCount, crowdOf, crowdOn, narrowCrowd } from './crowd';

/** The visits of a day: each doctor has `visitsOfEach`, one after another from nine o'clock on. */
const dayOf = (day: number, doctors: number, visitsOfEach = 2) =>
  Array.from({ length: doctors * visitsOfEach }, (_, index) => {
    // With three doctors, indexes 0 to 2 begin at nine and 3 to 5 at ten, so three visits overlap
    // at any time.
    const hour = 9 + Math.floor(index / doctors);
    return {
      starts_at: new Date(2026, 5, day, hour).toISOString(),
      ends_at: new Date(2026, 5, day, hour + 1).toISOString(),
      assigned_organization_member_id: `doctor-${index % doctors}`,
    };
  });

// Of five days, the fourth in ascending order is the usual one (5 × 0.8 = 4), which leaves out the
// day with twelve doctors. The late visit begins at 17:00, after the other doctor's have ended:
// two doctors, but one at once. Two past days are fewer than the three required.
it.each([
  ['three doctors', [1, 2, 3, 4].flatMap((day) => dayOf(day, 3)), { atOnce: 3, doctors: 3 }],
  ['one unusual day', [...[1, 2, 3, 4].flatMap((day) => dayOf(day, 3)), ...dayOf(5, 12)], { atOnce: 3, doctors: 3 }],
  [
    'doctors who never work at the same hour',
    [1, 2, 3].flatMap((day) => [...dayOf(day, 1), { ...dayOf(day, 1, 9)[8], assigned_organization_member_id: 'late' }]),
    { atOnce: 1, doctors: 2 },
  ],
  ['too few days', [...dayOf(1, 3), ...dayOf(2, 3)], null],
])('computes how full the days usually are: %s', (_, visits, crowd) => {
  const known = crowdOf({ visits: visits as ReturnType<typeof dayOf>, today: new Date(2026, 5, 20) });
  expect(known && crowdOn('2026-06-20', known)).toEqual(crowd);
});

it('has room for today with its tasks, and for a day that is busier than most', () => {
  const today = new Date(2026, 5, 11);
  // Sorted, the eighth of these ten days counts (10 × 0.8 = 8), which has 4 doctors.
  const past = [2, 2, 2, 2, 2, 2, 3, 4, 4, 8].flatMap((doctors, day) => dayOf(day + 1, doctors));
  const task = { starts_at: dayOf(11, 1)[0]?.starts_at ?? '', ends_at: new Date(2026, 5, 11, 9, 15).toISOString() };
  const known = crowdOf({ visits: [...past, ...dayOf(11, 5), ...dayOf(12, 1)], others: [task], today });
  if (!known) throw new Error('Unknown');
  // Today's five visits and the task at nine make 6 at once, but a task adds no doctor. The 12th
  // has a single visit and the 30th none, so both get the usual 4.
  expect(['2026-06-11', '2026-06-12', '2026-06-30'].map((date) => crowdOn(date, known))).toEqual([
    { atOnce: 6, doctors: 5 },
    { atOnce: 4, doctors: 4 },
    { atOnce: 4, doctors: 4 },
  ]);
});

it('keeps the evening of a clinic elsewhere in its day', () => {
  process.env.TZ = 'Asia/Tokyo';
  // Registered before the clock is moved, so that it is restored even if the test fails.
  onTestFinished(restoreClock);
  moveLocalTime('Asia/Damascus', 'Asia/Tokyo');
  // In Tokyo, the last of these visits begins tomorrow.
  const visits = [...[1, 2, 3].flatMap((day) => dayOf(day, 1)), ...dayOf(11, 2), ...dayOf(11, 1, 10)];
  const known = crowdOf({ visits, today: new Date(2026, 5, 11) });
  // At nine, the two doctors' visits overlap with one more of `doctor-0`, who counts once: 3 at
  // once, 2 doctors. A second date here would mean that the evening had slipped into the next day.
  expect(known?.days).toEqual({ '2026-06-11': { atOnce: 3, doctors: 2 } });
});

const DESKTOP = 1130;
const SMALL = { atOnce: 3, doctors: 3 };
const LARGE = { atOnce: 10, doctors: 13 };

// Three at once need 3 × 64 = 192 points a day, so 1130 points hold five days (960). Ten need 640,
// which leaves one day. Narrowed to one doctor or chair, the minimum of 136 applies, and seven
// days take 952. An empty choice narrows nothing.
it.each([
  ['a small clinic on a computer', DESKTOP, SMALL, {}, 5],
  ['with a panel beside it', DESKTOP - 380, SMALL, {}, 3],
  ['on a wide window', 1610, SMALL, {}, 7],
  ['on a tablet', 735, SMALL, {}, 3],
  ['on a phone', 305, SMALL, {}, 1],
  ['a large clinic on a computer', DESKTOP, LARGE, {}, 1],
  ['narrowed to one of its doctors', DESKTOP, LARGE, { assignedOrganizationMemberIds: ['samer'] }, 7],
  ['narrowed to one of its chairs', DESKTOP, LARGE, { assignedChairIds: ['window'] }, 7],
  ['with an empty choice of doctors', DESKTOP, LARGE, { assignedOrganizationMemberIds: [] }, 1],
])('shows as many days as have room for names: %s', (_, room, crowd, narrowing, count) => {
  expect(autoColumnCount(room, narrowCrowd(crowd, { ...defaultFormValues, ...narrowing }))).toBe(count);
});
