/*
 * Checks how spans become blocks per day column, and which lane each block gets. Tests write times
 * as short text, `span` turns them into positions on an axis, `layOut` runs `layOutPage` with one
 * shared set of lane rules, and `write` flattens the result into strings that can be compared. The
 * order within a column counts too: backdrops come first, then blocks behind, then the rest by
 * start. The last tests check widths and gutters from `lanes` directly.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { contiguousDayAxis, type DayAxis, openDaysAxis, spanForDateRange } from './dayAxis';
import type { DayTimeSpan } from './dayTime';
import { blockHorizontalGeometry, createGutterOf } from './lanes';
import { layOutPage } from './layOutPage';
import type { PageLayout } from './pageLayout';
import type { LaneRules } from './weekView.types';

type Meta = { isQuiet?: boolean; isEverywhere?: boolean; rank?: number; minHeight?: number; lane?: string };

/**
 * Text with a time is read as local time, but a bare date such as `2027-03-01` is read as UTC. In
 * Cairo that is still the same day, a few hours after midnight; in a zone west of Greenwich it
 * would be the evening before.
 */
const at = (text: string) => new Date(`2027-${text}`);
const span = (axis: DayAxis, id: string, start: string, end: string, meta: Meta = {}): DayTimeSpan<Meta> => {
  const times = spanForDateRange(axis, at(start), at(end));
  if (!times) throw new Error(`${id} lies on hidden days`);
  return { id, ...times, meta };
};

/**
 * A span without meta is a plain block in front with rank 0. A lower `rank` is placed first, so it
 * gets the lane nearer the start. `lane` isn't read here, only by `keyOf` in the test of fixed
 * lanes.
 */
const laneRules: LaneRules<Meta> = {
  isBehind: ({ meta }) => meta?.isQuiet ?? false,
  isBackdrop: ({ meta }) => meta?.isEverywhere ?? false,
  compare: (one, other) => (one.meta?.rank ?? 0) - (other.meta?.rank ?? 0),
  minHeight: ({ meta }) => meta?.minHeight ?? 0,
};
/**
 * With one point a minute, a `minHeight` of 30 reserves exactly 30 minutes.
 */
const layOut = (axis: DayAxis, spans: DayTimeSpan<Meta>[], previous?: PageLayout<Meta>) =>
  layOutPage({ page: { axis, spans }, laneRules, heightOfOneMinute: 1, previous });

/**
 * Hours don't wrap at a day, so minute 1440 is written as 24:00 and differs from a block that ends
 * at 0:00.
 */
const clock = (minute: number) => `${Math.floor(minute / 60)}:${String(minute % 60).padStart(2, '0')}`;
/** "leave 0:00-24:00 1/3": its time on that day, its lane, and how many there are. */
const write = (layout: PageLayout<Meta>) =>
  layout.map((blocks) =>
    blocks.map(
      ({ span: { id }, from, to, lane }) => `${id} ${clock(from)}-${clock(to)} ${lane.index + 1}/${lane.count}`,
    ),
  );

// The days of 23 and 25 hours below are those of Cairo; elsewhere they may have 24.
beforeEach(() => {
  vi.stubEnv('TZ', 'Africa/Cairo');
});
afterEach(() => {
  vi.unstubAllEnvs();
});

it('cuts leave of several days into one block a day, beside what overlaps it there', () => {
  const axis = contiguousDayAxis(at('03-01'), 4);
  // Counted from the first midnight, `leave` runs from minute -900 to 3900, so the first two
  // columns hold neither of its ends. `before` ends at minute 0 and `night` at 4320, both exactly
  // at midnight. Because `to - 1` is compared with the column's midnight, neither gets a block in
  // the column that begins there, and the fourth stays empty.
  const layout = layOut(axis, [
    span(axis, 'leave', '02-28T09:00', '03-03T17:00', { rank: 1 }),
    span(axis, 'visit', '03-02T10:00', '03-02T11:00'),
    span(axis, 'night', '03-03T23:00', '03-04T00:00'),
    span(axis, 'before', '02-28T22:00', '03-01T00:00'),
  ]);
  expect(write(layout)).toEqual([
    ['leave 0:00-24:00 1/1'],
    ['leave 0:00-24:00 2/2', 'visit 10:00-11:00 1/2'],
    ['leave 0:00-17:00 1/1', 'night 23:00-24:00 1/1'],
    [],
  ]);
  expect(layout.flat().map(({ startsHere, endsHere }) => [startsHere, endsHere])).toEqual([
    [false, false],
    [false, false],
    [true, true],
    [false, true],
    [true, true],
  ]);
});

it('lays out a span on both sides of a hidden day', () => {
  // The one clear bit hides Friday, 12 March, so the columns are the 11th, 13th and 14th. `late`
  // begins on the hidden day and shows only its two hours after midnight.
  const axis = openDaysAxis({
    originDate: at('03-11'),
    numColumns: 3,
    openMask: 0b1011111,
    mode: 'sliding',
    weekStartsOn: 6,
  });
  if (!axis) throw new Error('No day is open');
  const layout = layOut(axis, [
    span(axis, 'leave', '03-11T09:00', '03-14T12:00'),
    span(axis, 'late', '03-12T20:00', '03-13T02:00'),
    span(axis, 'thursday', '03-11T08:00', '03-12T10:00'),
  ]);
  expect(write(layout)).toEqual([
    ['thursday 8:00-24:00 1/2', 'leave 9:00-24:00 2/2'],
    ['late 0:00-2:00 1/2', 'leave 0:00-24:00 2/2'],
    ['leave 0:00-12:00 1/1'],
  ]);
});

// On the short day 10:00 comes only nine hours after the day begins, yet its block must stand at
// minute 600.
it.each([
  ['23 hours', '04-30', '10:00'],
  ['25 hours', '10-28', '10:00'],
])('places by the clock on the wall on a day of %s', (_, date, time) => {
  const axis = contiguousDayAxis(at(date), 1);
  expect(write(layOut(axis, [span(axis, 'visit', `${date}T${time}`, `${date}T23:45`)]))).toEqual([
    [`visit ${time}-23:45 1/1`],
  ]);
});

// Rows hold text, since they are evaluated before `beforeEach` sets the time zone. In the last two
// backdrop cases `closed` is crowded. Where visits alone crowd it, it loses both flags and shares
// lanes with them. Where the visit from 10:00 to 10:30 alone wouldn't, it stays a backdrop but
// shares lanes with the quiet blocks, and the visit keeps the full width.
it.each<[string, [id: string, start: string, end: string, meta?: Meta][], string[]]>([
  [
    'blocks that only touch are as wide as the day',
    [
      ['a', '09:00', '10:00'],
      ['b', '10:00', '11:00'],
    ],
    ['a 9:00-10:00 1/1', 'b 10:00-11:00 1/1'],
  ],
  [
    'a free lane is used again, and all blocks of a cluster are equally wide',
    [
      ['long', '09:00', '11:00'],
      ['early', '09:00', '09:30', { rank: 1 }],
      ['late', '10:00', '10:30', { rank: 1 }],
      ['last', '10:45', '12:00', { rank: 2 }],
    ],
    ['long 9:00-11:00 1/2', 'early 9:00-9:30 2/2', 'late 10:00-10:30 2/2', 'last 10:45-12:00 2/2'],
  ],
  [
    'the order of `compare` comes before that of time',
    [
      ['early', '09:00', '10:00', { rank: 2 }],
      ['late', '09:30', '10:30', { rank: 1 }],
    ],
    ['early 9:00-10:00 2/2', 'late 9:30-10:30 1/2'],
  ],
  [
    'a block with `isBehind` takes no room from others',
    [
      ['visit', '09:00', '10:00'],
      ['quiet', '09:30', '10:00', { isQuiet: true }],
    ],
    ['quiet 9:30-10:00 1/1', 'visit 9:00-10:00 1/1'],
  ],
  [
    'a backdrop takes no room from others either',
    [
      ['visit', '09:00', '10:00'],
      ['quiet', '09:30', '10:00', { isQuiet: true }],
      ['closed', '09:45', '12:00', { isEverywhere: true }],
    ],
    ['closed 9:45-12:00 1/1', 'quiet 9:30-10:00 1/1', 'visit 9:00-10:00 1/1'],
  ],
  [
    'a backdrop that visits fill stands beside them',
    [
      ['one', '09:00', '10:00'],
      ['closed', '09:00', '11:00', { isEverywhere: true }],
      ['other', '10:10', '11:00', { rank: 1 }],
    ],
    ['one 9:00-10:00 1/2', 'closed 9:00-11:00 2/2', 'other 10:10-11:00 1/2'],
  ],
  [
    'a backdrop that quiet blocks fill stands beside those',
    [
      ['quiet', '09:00', '10:00', { isQuiet: true }],
      ['closed', '09:00', '11:00', { isEverywhere: true, rank: 1 }],
      ['visit', '10:00', '10:30'],
      ['other', '10:30', '11:00', { isQuiet: true }],
    ],
    ['closed 9:00-11:00 2/2', 'quiet 9:00-10:00 1/2', 'other 10:30-11:00 1/2', 'visit 10:00-10:30 1/1'],
  ],
  [
    'a block that is drawn higher than its time takes its height',
    [
      ['task', '09:00', '09:00', { minHeight: 30 }],
      ['next', '09:15', '09:15', { minHeight: 30 }],
      ['visit', '09:45', '10:00'],
    ],
    ['task 9:00-9:00 1/2', 'next 9:15-9:15 2/2', 'visit 9:45-10:00 1/1'],
  ],
  [
    'a block without length and height takes no room',
    [
      ['task', '09:00', '09:00'],
      ['visit', '09:00', '10:00'],
    ],
    ['task 9:00-9:00 1/1', 'visit 9:00-10:00 1/1'],
  ],
])('%s', (_, items, expected) => {
  const axis = contiguousDayAxis(at('03-01'), 1);
  // A span without length is kept, because its `from` of 540 isn't before midnight. With a
  // `minHeight` of 30, `task` reaches 9:30 and overlaps `next`, which reaches 9:45 and only
  // touches `visit`.
  const spans = items.map(([id, start, end, meta]) => span(axis, id, `03-01T${start}`, `03-01T${end}`, meta));
  expect(write(layOut(axis, spans))).toEqual([expected]);
});

it('keeps each item in its fixed lane, whose width it shares with what overlaps there', () => {
  const axis = contiguousDayAxis(at('03-01'), 1);
  const visit = (id: string, start: string, meta?: Meta, ofSpan = {}) => ({
    ...span(axis, id, `03-01T${start}`, '03-01T12:00', meta),
    ...ofSpan,
  });
  const spans = [
    visit('alone', '09:00', { lane: 'b' }),
    visit('one', '09:15', { lane: 'c' }),
    visit('other', '09:30', { lane: 'c' }),
    visit('cancelled', '09:00', { lane: 'c', isQuiet: true }),
    visit('away', '08:00', { lane: 'c', isEverywhere: true }),
    visit('closed', '09:00', { isEverywhere: true }),
    visit('of nobody', '10:00'),
    visit('being made', '11:00', undefined, { lane: 'a' }),
  ];
  // The key's index is the fixed lane, and a span's own `lane` goes before `keyOf`, which puts
  // `being made` in the first. `one` and `other` split lane 2 of 3 in two: 2 * 2 + 0 and 2 * 2 + 1
  // of 6, written as 5/6 and 6/6. A key that isn't in `keys` gives -1, and the block spans the
  // day.
  const lanes = { keys: ['a', 'b', 'c'], keyOf: ({ meta }: DayTimeSpan<Meta>) => meta?.lane ?? '' };
  expect(write(layOutPage({ page: { axis, spans, lanes }, laneRules, heightOfOneMinute: 1 }))).toEqual([
    [
      'away 8:00-12:00 3/3',
      'closed 9:00-12:00 1/1',
      'cancelled 9:00-12:00 3/3',
      'alone 9:00-12:00 2/3',
      'one 9:15-12:00 5/6',
      'other 9:30-12:00 6/6',
      'of nobody 10:00-12:00 1/1',
      'being made 11:00-12:00 1/3',
    ],
  ]);
});

it('reuses unchanged columns and blocks as the same objects', () => {
  const axis = contiguousDayAxis(at('03-01'), 3);
  const [monday, tuesday, other] = [
    span(axis, 'monday', '03-01T09:00', '03-01T10:00'),
    span(axis, 'tuesday', '03-02T09:00', '03-02T10:00'),
    span(axis, 'other', '03-02T14:00', '03-02T15:00'),
  ];
  const first = layOut(axis, [monday, tuesday, other]);
  expect(layOut(axis, [monday, tuesday, other], first)).toBe(first);

  // Former blocks are found by the identity of their span, so the same span objects must be passed
  // again. `other` is reused although it moves from second to third place; `tuesday` now overlaps
  // `new` and needs a new block.
  const second = layOut(axis, [monday, span(axis, 'new', '03-02T08:00', '03-02T09:30'), tuesday, other], first);
  expect(second[0]).toBe(first[0]);
  expect(second[2]).toBe(first[2]);
  expect(second[1]?.at(-1)).toBe(first[1]?.at(-1));
  expect(second[1]?.[1]).toMatchObject({ span: tuesday, lane: { count: 2 } });
});

// The gutter comes off the cell before lanes divide it: (100 - 30) / 2 = 35, and the second lane
// of column 3 starts at 300 + 35.
it.each([
  [{ cellWidth: 400, columnIndex: 0, laneIndex: 0, laneCount: 1, reservedCreateGutter: 50 }, 0, 350],
  [{ cellWidth: 100, columnIndex: 3, laneIndex: 1, laneCount: 2, reservedCreateGutter: 30 }, 335, 35],
  [{ cellWidth: 100, columnIndex: 1, laneIndex: 0, laneCount: 1 }, 100, 100],
])('places a block: %o', (place, start, width) => {
  expect(blockHorizontalGeometry(place)).toEqual({ start, width });
});

it('leaves a strip of each day free, and less in a narrow day', () => {
  const gutters = (cellWidth: number) => [createGutterOf(cellWidth, 'mouse'), createGutterOf(cellWidth, 'finger')];
  expect([gutters(1200), gutters(150), gutters(40)]).toEqual([
    [14, 28],
    [14, 28],
    [12, 12],
  ]);
});
