/*
 * Tests who is listed as a doctor of a day and who is free within it. The fixtures give times in
 * whole hours and turn them into the minutes that the code compares. Day 1 is the day asked for,
 * so that items on day 0 can show what happens before its midnight.
 */
import { expect, it } from 'vitest';
import { dayTimeAt } from '#/components/calendar/dayTime';
import type { CalendarItemMeta, CalendarItemSpan } from '#/records/appointments/block/calendarItem';
import { doctorsOfDay, isFreeAt, type MemberAtWork } from './doctorsOfDay';

const at = (hour: number) => hour * 60;
/**
 * Each pair in `works` is one stretch of hours; without pairs, the member has no working hours
 * that day.
 */
const member = (memberId: string, ...works: [number, number][]): MemberAtWork => ({
  memberId,
  userId: `user of ${memberId}`,
  name: memberId,
  shortName: memberId,
  works: works.map(([start, end]) => [at(start), at(end)]),
});
/**
 * The last two have no hours, so only an appointment that day can put them on the list. An absence
 * can't.
 */
const members = [member('layla', [9, 13], [15, 18]), member('omar', [9, 17]), member('left'), member('assistant')];

const item = (meta: CalendarItemMeta, day: number, from: number, to: number): CalendarItemSpan => ({
  start: dayTimeAt(day, at(from)),
  end: dayTimeAt(day, at(to)),
  meta,
});
/**
 * It has no `type`, unlike absences and tasks, and lies on day 1.
 */
const visit = (assigned_organization_member_id: string | null, from: number, to: number, status = 'scheduled') =>
  item({ assigned_organization_member_id, status }, 1, from, to);
const blocked = (assigned_organization_member_id: string | null, day: number, from: number, to: number) =>
  item({ type: 'member-blocked', assigned_organization_member_id } as CalendarItemMeta, day, from, to);

const doctors = (spans: CalendarItemSpan[], chosenIds: (string | null)[] | null = null) =>
  doctorsOfDay({ spans, day: 1, members, chosenIds, isFiltered: false });
const namesOf = (found: ReturnType<typeof doctors>) => found.map(({ name }) => name);

it('lists the chosen members who work or have an appointment that day, in the given order', () => {
  expect(namesOf(doctors([visit(null, 9, 10)]))).toEqual(['layla', 'omar']);
  expect(namesOf(doctors([visit('left', 9, 10), blocked('assistant', 1, 9, 10)]))).toEqual(['layla', 'omar', 'left']);
  expect(namesOf(doctors([item({ assigned_organization_member_id: 'left' }, 0, 9, 10)]))).toEqual(['layla', 'omar']);
  expect(namesOf(doctors([visit('left', 9, 10)], ['omar', null]))).toEqual(['omar']);
});

// All cases ask about 16:00 to 17:00, minutes 960 to 1020. The absence runs from noon on day 0 to
// hour 24 + 17, which is 17:00 on day 1. Cut to day 1 it covers minutes 0 to 1020, so only layla
// is free.
it.each<[string, CalendarItemSpan[], string[]]>([
  ['nothing', [], ['layla', 'omar']],
  ['an appointment', [visit('layla', 15, 17)], ['omar']],
  ['appointments that only touch the hour', [visit('layla', 15, 16), visit('omar', 17, 18)], ['layla', 'omar']],
  ['a cancelled appointment', [visit('layla', 16, 17, 'cancelled')], ['layla', 'omar']],
  ['an appointment without a doctor', [visit(null, 16, 17)], ['layla', 'omar']],
  ['an absence since the day before', [blocked('omar', 0, 12, 24 + 17)], ['layla']],
  ['a closed clinic', [blocked(null, 1, 16, 20)], []],
])('finds the doctors who are free at four, given %s', (_, spans, expected) => {
  expect(namesOf(doctors(spans).filter((doctor) => isFreeAt(doctor, at(16), at(17))))).toEqual(expected);
});

// From 12:00 to 15:00, layla's stretches of 9 to 13 and 15 to 18 each miss a part, and one stretch
// must hold the whole time. Omar's 9 to 17 does.
it('counts nobody as free outside their working hours', () => {
  const [layla, omar] = doctors([]);
  const isFree = (doctor: typeof layla) => doctor && isFreeAt(doctor, at(12), at(15));
  expect([isFree(layla), isFree(omar)]).toEqual([false, true]);
});
