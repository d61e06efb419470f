import { expect, it } from 'vitest';
import { contiguousDayAxis } from '#/components/calendar/dayAxis';
import { dayTimeAt } from '#/components/calendar/dayTime';
import type { CalendarItemMeta, CalendarItemSpan } from '#/records/appointments/block/calendarItem';
import { findToday, hourAfter, toAgendaRows } from './agendaRows';

const axis = contiguousDayAxis(new Date(2026, 11, 19), 1);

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
const rows = toAgendaRows(
  [
    item('late', 5, 10, 12.5),
    item('closed', 2, 9, 10, CLOSURE),
    item('early', 5, 9.5, 11),
    item('before', 3, 22, 26),
    item('same time', 5, 10, 10.5),
  ],
  axis,
);

it('lists the appointments alone, day by day and hour by hour, each under the day on which it begins', () => {
  expect(rows.map((row) => (row.type === 'header' ? row.date : row.span.id))).toEqual([
    '2026-12-22',
    'before',
    '2026-12-24',
    'early',
    'late',
    'same time',
  ]);
});

it.each([
  [0, new Date(2026, 11, 23, 2), new Date(2026, 11, 23, 3)],
  [2, new Date(2026, 11, 24, 12, 30), new Date(2026, 11, 24, 13, 30)],
])('offers on the day of row %i the hour after its last appointment', (index, from, to) => {
  const header = rows[index];
  if (header?.type !== 'header') throw new Error('No header');
  expect(hourAfter(header)).toEqual({ starts_at: from.toISOString(), ends_at: to.toISOString() });
});

it.each([
  [22, 0],
  [23, 2],
  [24, 2],
  [25, -1],
])('scrolls on the %ith to row %i', (date, index) => {
  expect(findToday(rows, new Date(2026, 11, date, 15))).toBe(index);
});
