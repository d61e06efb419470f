import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { contiguousDayAxis, openDaysAxis, spanForDateRange } from '../../../components/calendar/dayAxis';
import { dateRangeToDayTimeSpan } from '../../../components/calendar/dayTime';
import type {
  BlockedItemMeta,
  CalendarItemMeta,
  CalendarItemSpan,
  TaskItemMeta,
} from '../../../records/appointments/block/calendarItem';
import { getBlockLane, getBlockLanes } from './calendarLanes';
import { groupAllDayItemsByColumn } from './groupAllDayItemsByColumn';
import { hiddenDayOffsetsForOverride, reanchorSpanToAxis } from './reanchorSpanToAxis';

beforeEach(() => {
  vi.stubEnv('TZ', 'Asia/Damascus');
});
afterEach(() => {
  vi.unstubAllEnvs();
});

/** From Saturday 6 March on, two weeks without their Fridays: the 12th and the 19th. */
const withoutFridays = () => {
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

it.each([
  ['whole days around a Friday', '11T00:00', '13T23:59', 5, [6]],
  ['from a Friday on', '12T14:00', '13T12:00', 6, [6]],
  ['on a Friday only', '12T09:00', '12T10:00', undefined, [6]],
  ['until the midnight with which a Friday begins', '11T20:00', '12T00:00', 5, []],
  ['until the midnight with which a Friday ends', '12T20:00', '13T00:00', undefined, [6]],
  ['over two Fridays and beyond the page', '01T09:00', '31T09:00', 0, [6, 13]],
  ['on a Friday before the page', '05T09:00', '06T09:00', 0, []],
])('finds the columns and hidden days of what lies %s', (_, start, end, firstColumn, hiddenDays) => {
  const axis = withoutFridays();
  const span = { id: 'item', ...dateRangeToDayTimeSpan(axis.rangeStart, march(start), march(end)) };
  const anchored = reanchorSpanToAxis(span, axis);
  expect(anchored.span?.start.day).toBe(firstColumn);
  expect(anchored.hiddenDayOffsets).toEqual(hiddenDays);
  expect(anchored.touchesHiddenDay).toBe(hiddenDays.length > 0);
});

it('leaves spans as they are on an axis that hides nothing', () => {
  const span = dateRangeToDayTimeSpan(march('06T00:00'), march('01T09:00'), march('12T10:00'));
  expect(reanchorSpanToAxis(span, contiguousDayAxis(march('06T00:00'), 7)).span).toBe(span);
});

it('knows the hidden days of an item where it was dragged to', () => {
  const at = (day: number, hours: number, endDay: number, endHours: number) => ({
    start: { day, hours, minutes: 0 },
    end: { day: endDay, hours: endHours, minutes: 0 },
  });
  const axis = withoutFridays();
  const hidden = [at(5, 9, 6, 8), at(5, 22, 6, 0), at(6, 9, 6, 10), at(6, -10, 6, 10)];
  expect(hidden.map((override) => hiddenDayOffsetsForOverride(override, axis))).toEqual([[6], [], [], [6]]);
});

const wholeDays = (start: string, end: string, meta: Partial<TaskItemMeta | BlockedItemMeta>) =>
  ({
    ...spanForDateRange(withoutFridays(), march(`${start}T00:00`), march(`${end}T23:59`)),
    meta,
  }) as CalendarItemSpan;

it('lists what lasts whole days above each of them: what began first, then by name', () => {
  const items = [
    wholeDays('13', '13', { type: 'task', due_is_all_day: true, description: 'ب' }),
    wholeDays('13', '13', { type: 'task', due_is_all_day: true, description: 'أ' }),
    wholeDays('13', '13', { type: 'task', due_is_all_day: false, description: 'ت' }),
    wholeDays('11', '14', { type: 'member-blocked', is_all_day: true, assignee_name: 'ي' }),
    wholeDays('12', '13', { type: 'member-blocked', is_all_day: true, reason: 'و' }),
  ];
  const names = [...groupAllDayItemsByColumn(items, withoutFridays())].map(([at, spans]) => [
    at,
    spans.map(({ meta }) => Object(meta).description ?? Object(meta).reason ?? Object(meta).assignee_name).join(' '),
  ]);
  expect(Object.fromEntries(names)).toEqual({ [column('11')]: 'ي', [column('13')]: 'ي و أ ب', [column('14')]: 'ي' });
});

const block = (id: string, start: number, end: number, meta: CalendarItemMeta = {}, day = 0): CalendarItemSpan => ({
  id,
  start: { day, hours: 0, minutes: start * 60 },
  end: { day, hours: 0, minutes: end * 60 },
  meta,
});

it.each<[string, CalendarItemSpan[], string]>([
  [
    'by their chairs',
    [
      block('one', 9, 10, { assigned_chair_id: 'B' }),
      block('two', 9, 10, { assigned_chair_id: 'A' }),
      block('none', 9, 10),
    ],
    '2/3 1/3 0/3',
  ],
  ['one under the other in a lane', [block('a', 9, 11), block('b', 9, 9.5), block('c', 10, 10.5)], '0/2 1/2 1/2'],
  ['apart from cancelled ones', [block('a', 9, 10), block('b', 9, 10, { canceled_at: '2027-03-01' })], '0/1 0/1'],
  ['apart from other days', [block('a', 9, 10), block('b', 9, 10, {}, 1)], '0/1 0/1'],
])('places appointments %s', (_, blocks, expected) => {
  const lanes = getBlockLanes(blocks);
  expect(blocks.map((one) => `${lanes.get(one)?.index}/${lanes.get(one)?.count}`).join(' ')).toBe(expected);
});

it('places one block among others, also a new one, and as high as it is drawn', () => {
  const [task, next] = [block('a', 9, 9), block('b', 9.25, 9.25)];
  expect(getBlockLane([task], next)).toEqual({ index: 0, count: 1 });
  expect(getBlockLane([task], next, () => 30)).toEqual({ index: 1, count: 2 });
});
