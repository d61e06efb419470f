/*
 * Tests where items land on the page: on an axis that leaves out closed days, in the lists of
 * all-day items, and in lanes beside each other. Most cases share an axis without Fridays, on
 * which columns and calendar days drift apart. `start.day` of an anchored span counts columns,
 * whereas `hiddenDayOffsets` counts calendar days from the first day.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { contiguousDayAxis, openDaysAxis, spanForDateRange } from '#/components/calendar/dayAxis';
import { dateRangeToDayTimeSpan } from '#/components/calendar/dayTime';
import { layOutPage } from '#/components/calendar/layOutPage';
import type {
  BlockedItemMeta,
  CalendarItemMeta,
  CalendarItemSpan,
  TaskItemMeta,
} from '#/records/appointments/block/calendarItem';
import { calendarLaneRules } from './calendarLanes';
import { groupAllDayItemsByColumn } from './groupAllDayItemsByColumn';
import { reanchorSpanToAxis } from './reanchorSpanToAxis';

// Dates written without an offset are read in the local zone, so the result would otherwise depend
// on the machine.
beforeEach(() => {
  vi.stubEnv('TZ', 'Asia/Damascus');
});
afterEach(() => {
  vi.unstubAllEnvs();
});

/** Two weeks from Saturday 6 March, with both Fridays hidden: the 12th and the 19th. */
const withoutFridays = () => {
  // The lowest bit of the mask is Sunday. In `0b1011111` only bit 5 is missing, which is Friday.
  const axis = openDaysAxis({
    originDate: new Date('2027-03-06T00:00'),
    numColumns: 14,
    openMask: 0b1011111,
    mode: 'weeks',
    weekStartsOn: 6,
  });
  if (!axis) throw new Error('No day is open');
  return axis;
};
const march = (text: string) => new Date(`2027-03-${text}`);
const column = (date: string) => withoutFridays().columnForDate(march(`${date}T00:00`));

// The 12th lies 6 days after the 6th and has no column, so the 11th is column 5 and the 13th is
// column 6. A span that begins on the Friday moves on to column 6, and one that lies within it has
// no column at all. An end at midnight is exclusive: `12T00:00` doesn't touch the Friday, and
// `13T00:00` doesn't reach the 13th.
it.each([
  ['for whole days around a Friday', '11T00:00', '13T23:59', 5, [6]],
  ['from a Friday on', '12T14:00', '13T12:00', 6, [6]],
  ['on a Friday only', '12T09:00', '12T10:00', undefined, [6]],
  ['until the midnight at which a Friday begins', '11T20:00', '12T00:00', 5, []],
  ['until the midnight at which a Friday ends', '12T20:00', '13T00:00', undefined, [6]],
  ['over two Fridays and beyond the page', '01T09:00', '31T09:00', 0, [6, 13]],
  ['on a Friday before the page', '05T09:00', '06T09:00', 0, []],
])('finds the first column and the hidden days of a span %s', (_, start, end, firstColumn, hiddenDays) => {
  const axis = withoutFridays();
  const span = { id: 'item', ...dateRangeToDayTimeSpan(axis.rangeStart, march(start), march(end)) };
  const anchored = reanchorSpanToAxis(span, axis);
  expect(anchored.span?.start.day).toBe(firstColumn);
  expect(anchored.hiddenDayOffsets).toEqual(hiddenDays);
});

it('returns the same span on an axis without hidden days', () => {
  // The span begins five days before the axis and must still come back as the same object, not cut
  // to the page.
  const span = dateRangeToDayTimeSpan(march('06T00:00'), march('01T09:00'), march('12T10:00'));
  expect(reanchorSpanToAxis(span, contiguousDayAxis(march('06T00:00'), 7)).span).toBe(span);
});

const wholeDays = (start: string, end: string, meta: Partial<TaskItemMeta | BlockedItemMeta>) =>
  ({
    ...spanForDateRange(withoutFridays(), march(`${start}T00:00`), march(`${end}T23:59`)),
    meta,
  }) as CalendarItemSpan;

it('lists all-day items for each of their days, by start and then by name', () => {
  const items = [
    wholeDays('13', '13', { type: 'task', due_is_all_day: true, description: 'ب' }),
    wholeDays('13', '13', { type: 'task', due_is_all_day: true, description: 'أ' }),
    wholeDays('13', '13', { type: 'task', due_is_all_day: false, description: 'ت' }),
    wholeDays('11', '14', { type: 'member-blocked', is_all_day: true, assignee_name: 'ي' }),
    wholeDays('12', '13', { type: 'member-blocked', is_all_day: true, reason: 'و' }),
  ];
  // `Object(meta)` makes missing details an empty object and lets fields be read that only some
  // kinds have.
  const names = [...groupAllDayItemsByColumn(items, withoutFridays())].map(([at, spans]) => [
    at,
    spans.map(({ meta }) => Object(meta).description ?? Object(meta).reason ?? Object(meta).assignee_name).join(' '),
  ]);
  // On the 13th, start goes before name: `ي` began on the 11th and `و` on the hidden 12th, then
  // the day's own tasks follow by name. `ت` is missing because it is due at a time, and the 12th
  // has no entry.
  expect(Object.fromEntries(names)).toEqual({ [column('11')]: 'ي', [column('13')]: 'ي و أ ب', [column('14')]: 'ي' });
});

it('orders overlapping appointments by chair, and puts cancelled ones behind them', () => {
  const visit = (id: string, meta: CalendarItemMeta): CalendarItemSpan => ({
    id,
    start: { day: 0, hours: 9, minutes: 0 },
    end: { day: 0, hours: 10, minutes: 0 },
    meta,
  });
  const spans = [
    visit('second', { assigned_chair_id: 'B' }),
    visit('first', { assigned_chair_id: 'A' }),
    visit('none', {}),
    visit('cancelled', { canceled_at: '2027-03-01' }),
  ];
  const page = { axis: contiguousDayAxis(march('06T00:00'), 1), spans };
  const [blocks = []] = layOutPage({ page, laneRules: calendarLaneRules, heightOfOneMinute: 1 });
  const lanes = blocks.map(({ span, lane }) => [span.id, `${lane.index}/${lane.count}`]);
  // The three active visits share three lanes. A missing chair compares as an empty text, so
  // `none` stands before `A` and `B`. The cancelled visit isn't counted among them and has a lane
  // of its own, `0/1`.
  expect(Object.fromEntries(lanes)).toEqual({ none: '0/3', first: '1/3', second: '2/3', cancelled: '0/1' });
});
