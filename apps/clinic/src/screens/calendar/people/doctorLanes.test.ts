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
});
const time = { day: 0, hours: 9, minutes: 0 };
const item = (meta: object): CalendarItemSpan => ({ start: time, end: time, meta: meta as CalendarItemMeta });
const blocked = (assigned_organization_member_id: string | null, is_all_day = false) =>
  item({ type: 'member-blocked', assigned_organization_member_id, is_all_day });

const visit = item({ assigned_organization_member_id: 'omar' });
const event = item({ type: 'calendar-event-remote', user_id: 'user of layla' });
const taskOfAssistant = item({ type: 'task', assigned_organization_member_id: 'assistant' });
const doctors = [doctor('layla'), doctor('omar')];

it.each([
  ['the doctors alone', [visit, event, blocked('omar')], ['layla', 'omar']],
  ['nobody, for what no doctor has', [visit, taskOfAssistant], ['layla', 'omar', NOBODY]],
  [
    'the doctors alone beside what lies across all or above',
    [blocked(null), blocked('assistant', true)],
    ['layla', 'omar'],
  ],
])('has a lane for %s', (_, spans, keys) => {
  expect(doctorLanesOf({ spans }, doctors)?.keys).toEqual(keys);
});

it('knows whose an item is', () => {
  const lanes = doctorLanesOf({ spans: [] }, doctors);
  expect([visit, event, taskOfAssistant, item({})].map((span) => lanes?.keyOf(span))).toEqual([
    'omar',
    'layla',
    NOBODY,
    NOBODY,
  ]);
  expect(lanes?.keys).not.toContain(lanes?.keyOf(blocked(null)));
});

it('tells appointments without a doctor from what others have to do', () => {
  const hasOtherVisits = (spans: CalendarItemSpan[]) => doctorLanesOf({ spans }, doctors)?.hasOtherVisits;
  expect(hasOtherVisits([visit, taskOfAssistant, blocked('assistant')])).toBe(false);
  expect(hasOtherVisits([visit, item({ assigned_organization_member_id: null })])).toBe(true);
});

it('leaves the day to a single doctor', () => {
  expect(doctorLanesOf({ spans: [visit, taskOfAssistant] }, [doctor('omar')])).toBeUndefined();
});
