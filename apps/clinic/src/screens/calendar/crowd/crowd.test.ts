import { expect, it } from 'vitest';
import { defaultFormValues } from '../filters/calendarFilters';
import { autoColumnCount, crowdOf, narrowCrowd } from './crowd';

/** The visits of a day: each doctor has `visitsOfEach`, one after another from nine o'clock on. */
const dayOf = (day: number, doctors: number, visitsOfEach = 2) =>
  Array.from({ length: doctors * visitsOfEach }, (_, index) => {
    const hour = 9 + Math.floor(index / doctors);
    return {
      starts_at: new Date(2026, 5, day, hour).toISOString(),
      ends_at: new Date(2026, 5, day, hour + 1).toISOString(),
      assigned_organization_member_id: `doctor-${index % doctors}`,
    };
  });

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
  expect(crowdOf(visits as Parameters<typeof crowdOf>[0])).toEqual(crowd);
});

const DESKTOP = 1130;
const SMALL = { atOnce: 3, doctors: 3 };
const LARGE = { atOnce: 10, doctors: 13 };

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
