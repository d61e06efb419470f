/*
 * Tests how the items of a day are spread over the lanes of a day's doctors. The doctors and items
 * are plain objects with only the fields that the lanes depend on, so no calendar page or database
 * is needed. The tests cover which lanes exist, the lane of a given item, and whether the lane for
 * everything else holds appointments.
 */
import { expect, it } from 'vitest';
import type { CalendarItemMeta, CalendarItemSpan } from '#/records/appointments/block/calendarItem';
import { doctorLanesOf, NOBODY } from './doctorLanes';

const doctor = (memberId: string) => ({
  memberId,
  userId: `user of ${memberId}`,
  name: memberId,
  shortName: memberId,
  works: [],
  busy: [],
  isFiltered: false,
});
/**
 * Start and end may coincide because lanes depend on an item's `meta`, not on its time.
 */
const time = { day: 0, hours: 9, minutes: 0 };
const item = (meta: object): CalendarItemSpan => ({ start: time, end: time, meta: meta as CalendarItemMeta });
const blocked = (assigned_organization_member_id: string | null, is_all_day = false) =>
  item({ type: 'member-blocked', assigned_organization_member_id, is_all_day });

const visit = item({ assigned_organization_member_id: 'omar' });
/**
 * It has no assigned member, so its lane is found by comparing its owner with the `userId` that
 * `doctor('layla')` gets.
 */
const event = item({ type: 'calendar-event-remote', user_id: 'user of layla' });
const taskOfAssistant = item({ type: 'task', assigned_organization_member_id: 'assistant' });
const doctors = [doctor('layla'), doctor('omar')];

it.each([
  ['each doctor', [visit, event, blocked('omar')], ['layla', 'omar']],
  ['each doctor and for items without one', [visit, taskOfAssistant], ['layla', 'omar', NOBODY]],
  [
    'each doctor only, beside closures and all-day items',
    [blocked(null), blocked('assistant', true)],
    ['layla', 'omar'],
  ],
])('has a lane for %s', (_, spans, keys) => {
  expect(doctorLanesOf({ spans }, doctors)?.keys).toEqual(keys);
});

it('assigns items to lanes', () => {
  const lanes = doctorLanesOf({ spans: [] }, doctors);
  expect([visit, event, taskOfAssistant, item({})].map((span) => lanes?.keyOf(span))).toEqual([
    'omar',
    'layla',
    NOBODY,
    NOBODY,
  ]);
  // A closure's key must match no lane, or a closed clinic would seem to concern a single doctor.
  expect(lanes?.keys).not.toContain(lanes?.keyOf(blocked(null)));
});

it('reports appointments without a doctor, but not tasks and absences of others', () => {
  const hasOtherVisits = (spans: CalendarItemSpan[]) => doctorLanesOf({ spans }, doctors)?.hasOtherVisits;
  expect(hasOtherVisits([visit, taskOfAssistant, blocked('assistant')])).toBe(false);
  expect(hasOtherVisits([visit, item({ assigned_organization_member_id: null })])).toBe(true);
});

it('creates no lanes for a single doctor', () => {
  expect(doctorLanesOf({ spans: [visit, taskOfAssistant] }, [doctor('omar')])).toBeUndefined();
});
