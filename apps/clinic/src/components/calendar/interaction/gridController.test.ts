/*
 * Plays the part of the input layer: calls the controller's methods with places in the grid's
 * window, then checks what it wrote to `calendar$` and which actions it called. A drag runs from
 * `pick` over `drag` to `drop` or `cancel`; the state holds the preview meanwhile, and the actions
 * hear of the result at the drop. `setUp` returns the geometry object that the controller reads
 * anew through a function, so a test can scroll, zoom or replace the layout in the middle of a
 * gesture. Frames run only when a test draws them.
 */
import { observable } from '@legendapp/state';
import { expect, it, vi } from 'vitest';
import { type CalendarState, IDLE } from '../calendarState';
import type { GridCell } from '../cells';
import { contiguousDayAxis } from '../dayAxis';
import type { DayTimeSpan } from '../dayTime';
import { layOutPage } from '../layOutPage';
import { createGridController } from './gridController';
import type { GridActions, GridGeometry } from './gridController.types';

/** `time(1, 9.5)`: half past nine in the second column. */
const time = (day: number, hours: number) => ({ day, hours: Math.floor(hours), minutes: (hours % 1) * 60 });
/**
 * `endDay` is the day of the end: `span('leave', 1, 9, 17, 4)` lasts from 09:00 on day 1 to 17:00
 * on day 4. Without it the block ends on the day it begins.
 */
const span = (id: string, day: number, from: number, to: number, endDay = day): DayTimeSpan => ({
  id,
  start: time(day, from),
  end: time(endDay, to),
});

const visit = span('visit', 2, 10, 11);
const leave = span('leave', 1, 9, 17, 4);

/**
 * Replacements for single parts of the default grid. An action given here takes the place of its
 * mock, which then hears nothing.
 */
type Changes = { spans?: readonly DayTimeSpan[]; grid?: Partial<GridGeometry>; actions?: Partial<GridActions> };

/** A grid of seven days of 100 points, with 80 points an hour, scrolled to 08:00 and six hours high. */
const setUp = ({ spans = [visit], grid, actions: others }: Changes = {}) => {
  const axis = contiguousDayAxis(new Date(2026, 2, 1), 7);
  const calendar$ = observable<CalendarState>({
    direction: 'ltr',
    minutePrecision: 15,
    ...IDLE,
  });
  // A row is a quarter of an hour, so an hour is 4 * 20 = 80 points and the day 96 * 20 = 1920.
  // The scroll position of 640 is 08:00, and 480 points show six hours.
  const geometry: GridGeometry = {
    direction: 'ltr',
    minutePrecision: 15,
    numColumns: 7,
    numRows: 96,
    cellWidth: 100,
    createGutter: 30,
    cellHeight: 20,
    firstVisibleRow: 0,
    lastVisibleRow: 96,
    scrollY: 640,
    viewportWidth: 700,
    viewportHeight: 480,
    slot: 0,
    // The page is at rest when this equals `slot`. With `slot` 3 and a value of 2.7, it still has
    // 0.3 * 700 = 210 points to glide.
    getPagesAt: () => 0,
    layout: layOutPage({ page: { axis, spans }, heightOfOneMinute: 4 / 3 }),
    ...grid,
  };
  const told = {
    onBlockPress: vi.fn(),
    onBlockLongPress: vi.fn(),
    onTimeMove: vi.fn(),
    onTimeResize: vi.fn(),
    onSelect: vi.fn(),
    scrollTo: vi.fn((y: number) => {
      // Scrolling takes effect at once, so that the next frame goes on from the new position.
      geometry.scrollY = y;
    }),
    zoomTo: vi.fn(),
    zoomEnd: vi.fn(),
  };
  // Blocks have no restrictions by default. `others` is spread last and so wins over the mocks.
  const actions: GridActions = { blockRules: () => ({}), ...told, ...others };
  const frames: ((now: number) => void)[] = [];
  const hand = createGridController({ geometry: () => geometry, actions: () => actions, calendar$ }, (frame) =>
    frames.push(frame),
  );
  // `splice` empties the queue before the frames run. A frame that asks for the next one is thus
  // served by the next call, not in an endless loop within this one.
  const drawFrame = (now: number) => {
    for (const frame of frames.splice(0)) frame(now);
  };
  /** A place in the window of the grid. */
  const at = ([column, hours]: readonly [number, number]) => ({
    x: column * 100,
    y: (hours * 4 - geometry.firstVisibleRow) * geometry.cellHeight - geometry.scrollY,
  });
  return { hand, actions: told, calendar$, geometry, drawFrame, at };
};

// The hand goes down by two hours, from 10.4 to 12.4, so the block that began at 10:00 is
// previewed at 12:00, which is row 12 * 4 = 48. The drop is half an hour lower and counts by its
// own place, not by the last preview.
it('previews where a block would go, and reports the move once, at the drop', () => {
  const { hand, actions, calendar$, at } = setUp();
  expect(hand.pick(at([2.4, 10.4]), 'mouse')).toBe('move');
  hand.drag(at([3.2, 12.4]));
  expect(calendar$.moveTargetCell.get()).toEqual({
    id: 'visit',
    span: visit,
    targetCell: { column: 3, row: 48 },
    preview: span('visit', 3, 12, 13),
  });
  expect(actions.onTimeMove).not.toHaveBeenCalled();
  hand.drop(at([3.2, 12.9]));
  expect(actions.onTimeMove.mock.calls).toEqual([['visit', time(3, 12.5), visit]]);
  expect(calendar$.moveTargetCell.get()).toBeNull();
});

it('updates the state once a cell, not at each movement', () => {
  const { hand, calendar$, at } = setUp();
  const seen = vi.fn();
  calendar$.moveTargetCell.onChange(seen);
  hand.pick(at([2.4, 10.4]), 'mouse');
  for (let hours = 10.4; hours < 10.9; hours += 0.01) hand.drag(at([2.4, hours]));
  // About fifty movements cover half an hour, but only the starts 10:00, 10:15 and 10:30 are
  // written.
  expect(seen).toHaveBeenCalledTimes(3);
});

/**
 * Shows 07:00 to 20:00 only, as rows 28 to 80. `at` subtracts the first of these rows, so 07:00
 * lies at the top of the window.
 */
const morning = { firstVisibleRow: 28, lastVisibleRow: 80, scrollY: 0 };
// Each case gives the changed geometry, the blocks, where the block is held, where it is dropped,
// and the expected start. A movement is rounded to whole steps: from 10.5 to 9.4 is -4.4 rows, so
// four rows, and 10:00 becomes 09:00. At the edge of the page 12 points of slip are forgiven,
// which is 0.12 of a column: 7.05 still means the last day, while 7.2 means the day after it.
it.each([
  ['up', {}, [visit], [2.4, 10.5], [2.4, 9.4], time(2, 9)],
  ['down, though it drifts over the border of its day', {}, [visit], [2.04, 10.5], [1.96, 11.5], time(2, 11)],
  ['no further than the first hour', {}, [visit], [2.4, 10.9], [2.4, -3], time(2, 0)],
  ['no further than the first hour that is shown', morning, [visit], [2.4, 10.5], [2.4, 3], time(2, 7)],
  ['no further than the last hour that is shown', morning, [visit], [2.4, 10.5], [2.4, 23], time(2, 19.75)],
  [
    'by whole half hours when zoomed out',
    { cellHeight: 5, scrollY: 0 },
    [visit],
    [2.4, 10.5],
    [2.4, 11.2],
    time(2, 10.5),
  ],
  [
    'to another day, and keeps a time between the lines',
    {},
    [span('visit', 2, 10.2, 11)],
    [2.4, 10.5],
    [4.4, 10.55],
    time(4, 10.2),
  ],
  [
    'from a time between the lines to a line',
    {},
    [span('visit', 2, 10.2, 11)],
    [2.4, 10.5],
    [2.4, 11.5],
    time(2, 11.25),
  ],
  ['beyond the last day', {}, [visit], [2.4, 10.5], [7.2, 10.5], time(7, 10)],
  ['before the first day', {}, [visit], [2.4, 10.5], [-0.2, 10.5], time(-1, 10)],
  ['to the first day, though the hand slips over its edge', {}, [visit], [2.4, 10.5], [-0.05, 10.5], time(0, 10)],
  ['to the last day, though the hand slips over its edge', {}, [visit], [2.4, 10.5], [7.05, 10.5], time(6, 10)],
  ['from its third day, when it has several', {}, [leave], [3.4, 12], [3.4, 12.25], time(1, 9.25)],
  [
    'by days, though it begins before the shown hours',
    morning,
    [span('leave', 1, 0, 24, 3)],
    [2.4, 12],
    [3.4, 12],
    time(2, 0),
  ],
] as const)('moves a block %s', (_, grid, spans, from, to, start) => {
  const { hand, actions, at } = setUp({ grid, spans });
  hand.pick(at(from), 'mouse');
  // There is no `drag` in between: the drop must work out the start by itself.
  hand.drop(at(to));
  expect(actions.onTimeMove.mock.calls).toEqual([[spans[0].id, start, spans[0]]]);
});

// For a finger the last 16 points of the last day mean the next page. They begin at column 7 -
// 0.16 = 6.84, so 6.9 leads to day 7 and 6.8 stays in day 6.
it.each([
  ['at the end of the last day into the next one', 6.9, 7],
  ['a little before that end into the last day', 6.8, 6],
  ['at the beginning of the first day into that one', 0.05, 0],
])('moves a block that a finger drops %s', (_, column, day) => {
  const { hand, actions, calendar$, at } = setUp();
  // A finger can only drag a block whose handles are shown, so the block is chosen beforehand.
  calendar$.chosenBlock.set({ id: 'visit', column: 2, isByFinger: true });
  hand.pick(at([2.5, 10.5]), 'touch');
  hand.drop(at([column, 10.5]));
  expect(actions.onTimeMove.mock.calls).toEqual([['visit', time(day, 10), visit]]);
});

// The block lasts one hour, so it can begin no later than 23:00 if it is to end by midnight.
// Preview and reported start must agree here, unlike at the edge of a page for other blocks.
it.each([
  ['midnight', [2.4, 10.5], [2.4, 30], time(2, 23)],
  ['the page', [2.4, 10.5], [8, 10.5], time(6, 10)],
] as const)('moves a block with `staysInDay` no further than the end of %s', (_, from, to, start) => {
  const { hand, actions, calendar$, at } = setUp({ actions: { blockRules: () => ({ staysInDay: true }) } });
  hand.pick(at(from), 'mouse');
  hand.drag(at(to));
  expect(calendar$.moveTargetCell.preview.start.get()).toEqual(start);
  hand.drop(at(to));
  expect(actions.onTimeMove.mock.calls).toEqual([['visit', start, visit]]);
});

// The preview is confined to the shown columns, although a drop at this place would mean a later
// day.
it('previews a block that is held beyond the edge in the last day', () => {
  const { hand, calendar$, at } = setUp();
  hand.pick(at([2.4, 10.5]), 'mouse');
  hand.drag(at([8.5, 10.5]));
  expect(calendar$.moveTargetCell.targetCell.column.get()).toBe(6);
});

// The blocks are held 0.02 hours, or 1.6 points, inside an edge. Only rows count, so a change of
// column leaves the day alone. An edge that is pulled past the other one stops a row before it,
// which leaves a quarter of an hour.
it.each([
  ['lower edge down', [2.4, 10.98], [2.4, 11.6], span('visit', 2, 10, 11.5)],
  ['upper edge up', [2.4, 10.02], [2.4, 9.3], span('visit', 2, 9.25, 11)],
  ['lower edge into the next day', [2.4, 10.98], [3.4, 11.6], span('visit', 2, 10, 11.5)],
  ['upper edge into the day before', [2.4, 10.02], [1.4, 9.3], span('visit', 2, 9.25, 11)],
  ['lower edge above the upper one', [2.4, 10.98], [2.4, 8.5], span('visit', 2, 10, 10.25)],
  ['upper edge below the lower one', [2.4, 10.02], [2.4, 12], span('visit', 2, 10.75, 11)],
] as const)('resizes by the %s', (_, from, to, resized) => {
  const { hand, actions, calendar$, at } = setUp();
  expect(hand.pick(at(from), 'mouse')).toBe('ns-resize');
  hand.drag(at(to));
  expect(calendar$.resizeTargetCell.preview.get()).toEqual(resized);
  hand.drop(at(to));
  expect(actions.onTimeResize.mock.calls).toEqual([['visit', resized, visit]]);
  expect(calendar$.resizeTargetCell.get()).toBeNull();
});

it('resizes a block of several days only by its first and last edge', () => {
  const { hand, actions, at } = setUp({ spans: [leave] });
  // In column 2 the block is cut off by midnight. That isn't its end, so holding it there moves
  // the block.
  expect(hand.pick(at([2.4, 23.98]), 'mouse')).toBe('move');
  hand.cancel();
  expect(hand.pick(at([4.4, 16.98]), 'mouse')).toBe('ns-resize');
  // The pointer is back in column 3, but the end moves by rows alone: 16.98 to 18 is about four
  // rows, which gives 18:00, still on day 4.
  hand.drop(at([3.4, 18]));
  expect(actions.onTimeResize).toHaveBeenCalledWith('leave', span('leave', 1, 9, 18, 4), leave);
});

it('resizes a block that ends at midnight', () => {
  // The end is 00:00 of day 3, yet the block is drawn in column 2 only. Its lower edge must be
  // found at the bottom of that column, and an hour less brings the end back into day 2.
  const late = span('late', 2, 22, 0, 3);
  const { hand, actions, at } = setUp({ spans: [late] });
  hand.pick(at([2.4, 23.98]), 'mouse');
  hand.drop(at([2.4, 22.98]));
  expect(actions.onTimeResize).toHaveBeenCalledWith('late', span('late', 2, 22, 23), late);
});

it('ignores a resize that `transformResize` would turn around', () => {
  const { hand, actions, at } = setUp({
    actions: { transformResize: (box) => ({ ...box, endY: Math.min(box.endY, 36) }) },
  });
  hand.pick(at([2.4, 10.98]), 'mouse');
  hand.drop(at([2.4, 12]));
  expect(actions.onTimeResize).not.toHaveBeenCalled();
});

it.each([
  ['is put back', {}, [2.4, 10.5], [2.45, 10.52]],
  ['is read-only', { isReadOnly: true }, [2.4, 10.5], [4, 12]],
  ['can be neither moved nor resized', { isMovable: false, isResizable: false }, [2.4, 10.98], [4, 12]],
  ['has its edge put back', {}, [2.4, 10.98], [4.4, 11]],
] as const)('changes nothing about a block that %s', (_, rules, from, to) => {
  const { hand, actions, calendar$, at } = setUp({ actions: { blockRules: () => rules } });
  hand.pick(at(from), 'mouse');
  hand.drop(at(to));
  // `onSelect` is checked too, since a drag that begins on a fixed block must not select the time
  // beneath it. `onBlockPress` is left out, because a block that is let go where it was may count
  // as pressed.
  for (const told of [actions.onTimeMove, actions.onTimeResize, actions.onSelect]) expect(told).not.toHaveBeenCalled();
  expect(calendar$.moveTargetCell.get()).toBeNull();
});

it('moves a block by its edge where it cannot be resized', () => {
  const { hand, at } = setUp({ actions: { blockRules: () => ({ isResizable: false }) } });
  expect(hand.pick(at([2.4, 10.98]), 'mouse')).toBe('move');
});

it('forgets a drag that is cancelled', () => {
  const { hand, actions, calendar$, at } = setUp();
  hand.pick(at([2.4, 10.5]), 'mouse');
  hand.drag(at([4, 12]));
  hand.cancel();
  expect(calendar$.moveTargetCell.get()).toBeNull();
  // After the cancellation, movements and a drop without a new `pick` must have no effect.
  hand.drag(at([5, 12]));
  hand.drop(at([5, 12]));
  expect(calendar$.moveTargetCell.get()).toBeNull();
  expect(actions.onTimeMove).not.toHaveBeenCalled();
});

/**
 * The quarters of one column from one hour to another, the last excluded: `cells(4, 9, 10)` are
 * rows 36 to 39.
 */
const cells = (column: number, from: number, to: number) =>
  Array.from({ length: (to - from) * 4 }, (_, row) => ({ column, row: from * 4 + row }));
// The cells come in ascending order whichever way the pointer went, and each touched row counts in
// full: 9.1 to 9.9 gives the whole hour. A pointer that stays in one cell selects half an hour
// instead, and `isDrawn` is false so that the length isn't taken for the user's choice.
it.each([
  ['down', [4.5, 9.1], [4.5, 9.9], cells(4, 9, 10), true],
  ['up', [4.5, 9.9], [4.5, 9.1], cells(4, 9, 10), true],
  ['in one day, also where the mouse strays into another', [4.5, 9.9], [3.5, 9.1], cells(4, 9, 10), true],
  ['to the last hour when the mouse goes beyond it', [4.5, 23.6], [4.5, 26], cells(4, 23.5, 24), true],
  ['within one cell, which is a press', [4.5, 9.05], [4.5, 9.1], cells(4, 9, 9.5), false],
] as const)('selects empty time %s', (_, from, to, selected, isDrawn) => {
  const { hand, actions, calendar$, at } = setUp();
  hand.pick(at(from), 'mouse');
  hand.drag(at(to));
  expect(calendar$.selectedCells.get()).toEqual(selected);
  hand.drop(at(to));
  expect(actions.onSelect.mock.calls).toEqual([[selected, isDrawn]]);
  expect(calendar$.selectedCells.get()).toBeNull();
});

it('selects the same hours of several days with `selectsSeveralDays`', () => {
  const { hand, actions, at } = setUp({ actions: { selectsSeveralDays: true } });
  hand.pick(at([4.5, 9.9]), 'mouse');
  hand.drop(at([3.5, 9.1]));
  // The cells are listed day by day, beginning with the earlier one, although the drag began in
  // the later.
  expect(actions.onSelect.mock.calls).toEqual([[[...cells(3, 9, 10), ...cells(4, 9, 10)], true]]);
});

it('counts days from the right in a right-to-left grid', () => {
  const { hand, actions } = setUp({ grid: { direction: 'rtl' } });
  // 10:30 in the third column.
  hand.pick({ x: 460, y: 200 }, 'mouse');
  // Columns are measured from the right edge: 700 - 360 = 340 points, which is in column 3. In the
  // same way the press at 50 falls into column 6.
  hand.drop({ x: 360, y: 200 });
  expect(actions.onTimeMove).toHaveBeenCalledWith('visit', time(3, 10), visit);
  hand.tap({ x: 50, y: 200 }, 'mouse');
  expect(actions.onSelect).toHaveBeenCalledWith(cells(6, 10.5, 11), false);
});

// The free strip is the last 30 points of a column, and 2.9 lies in it. In the last quarter the
// half hour begins one row earlier to fit into the day. With rows of 5 points a press at 9.4, in
// the second quarter, selects from the full hour.
it.each([
  ['on a block', [2.4, 10.5], {}, 'onBlockPress', visit],
  ['beside it, in its free strip', [2.9, 10.5], {}, 'onSelect', cells(2, 10.5, 11)],
  ['in the last quarter', [4, 23.9], {}, 'onSelect', cells(4, 23.5, 24)],
  ['where everything is small', [4, 9.4], { cellHeight: 5, scrollY: 0 }, 'onSelect', cells(4, 9, 9.5)],
] as const)('opens a block or selects half an hour at a press %s', (_, place, grid, told, what) => {
  const { hand, actions, at } = setUp({ grid });
  hand.tap(at(place), 'mouse');
  // Compares first arguments only, since `onSelect` is also told whether the cells were drawn.
  expect(actions[told].mock.calls.map(([first]) => first)).toEqual([what]);
});

it('opens a block though the mouse trembles, but not when it dragged the block away and back', () => {
  const { hand, actions, at } = setUp();
  const press = (...way: number[]) => {
    hand.pick(at([2.4, 10.5]), 'mouse');
    for (const hours of way) hand.drag(at([2.4, hours]));
    hand.drop(at([2.4, 10.55]));
  };
  // The drag comes back to within 4 points of its start, but it had left the place by an hour, so
  // it is no longer a press. The start is unchanged, so no move is reported either.
  press(11.5, 10.55);
  expect(actions.onBlockPress).not.toHaveBeenCalled();
  press(10.55);
  expect(actions.onBlockPress.mock.calls).toEqual([[visit]]);
  expect(actions.onTimeMove).not.toHaveBeenCalled();
});

it.each(['ltr', 'rtl'] as const)('presses the block that lay under the pointer on a gliding page (%s)', (direction) => {
  const { hand, actions, geometry } = setUp({ grid: { direction, slot: 3 } });
  const press = (x: number, tremble = 0) => {
    // Mirrors the place for a right-to-left grid, so that both directions expect the same results.
    const at = { x: direction === 'ltr' ? x : 700 - x, y: 200 };
    // 210 points are left when the pointer comes down, and none when it is let go.
    geometry.getPagesAt = () => 2.7;
    // The place of the page counts as it was at `down`, so this call has to come before the page
    // arrives.
    hand.down();
    geometry.getPagesAt = () => 3;
    if (!tremble) return hand.tap(at, 'mouse');
    hand.pick(at, 'mouse');
    hand.drop({ ...at, x: at.x + tremble });
  };
  // At 450 the pointer lay on 450 - 210 = 240 of the arriving page, which is the block in column
  // 2. Once the page rests, the same point is empty time in column 4.
  press(450);
  press(450, 5);
  expect(actions.onBlockPress.mock.calls).toEqual([[visit], [visit]]);
  expect(actions.onTimeMove).not.toHaveBeenCalled();
  // Here 240 - 210 = 30, so the press falls into column 0.
  press(240);
  expect(actions.onSelect.mock.calls).toEqual([[cells(0, 10.5, 11), false]]);
  // There the former page was leaving.
  press(150);
  press(150, 5);
  expect(actions.onSelect).toHaveBeenCalledOnce();
});

// The block is found on the gliding page, at 450 - 210 = 240, but the drop is read from the page
// at rest. It therefore lands on day 5, under the pointer, and not just one day further.
it('drops a block from a page that glided in where the pointer is', () => {
  const { hand, actions, geometry, at } = setUp({ grid: { slot: 3, getPagesAt: () => 2.7 } });
  hand.down();
  hand.pick(at([4.5, 10.5]), 'mouse');
  geometry.getPagesAt = () => 3;
  hand.drag(at([5.5, 10.5]));
  hand.drop(at([5.5, 10.5]));
  expect(actions.onTimeMove.mock.calls).toEqual([['visit', time(5, 10), visit]]);
});

it('only dismisses a pending creation at a press beside it', () => {
  // Only the first call reports that something was dismissed. The second press finds nothing
  // pending and selects.
  const { hand, actions, at } = setUp({ actions: { dismissPending: vi.fn().mockReturnValueOnce(true) } });
  hand.tap(at([4, 9]), 'mouse');
  expect(actions.onSelect).not.toHaveBeenCalled();
  hand.tap(at([4, 9]), 'mouse');
  expect(actions.onSelect).toHaveBeenCalledOnce();
});

it('presses the block that lies in front', () => {
  const closed = span('closed', 2, 8, 16);
  const { hand, actions, at, geometry } = setUp();
  const axis = contiguousDayAxis(new Date(2026, 2, 1), 7);
  const laneRules = { isBehind: ({ id }: DayTimeSpan) => id === 'closed' };
  // The closed time covers the visit's hours. At 10:30 both lie under the pointer and the visit
  // must win; at 12:00 only the closed time is there.
  geometry.layout = layOutPage({ page: { axis, spans: [visit, closed] }, heightOfOneMinute: 4 / 3, laneRules });
  hand.tap(at([2.4, 10.5]), 'mouse');
  hand.tap(at([2.4, 12]), 'mouse');
  expect(actions.onBlockPress.mock.calls).toEqual([[visit], [closed]]);
});

it('drags with a finger only by the handles, which a long press on a block shows', () => {
  const { hand, actions, calendar$, at } = setUp();
  // The block leaves the strip of 30 points free and so is 70 wide. Column 2.35 is its centre,
  // where the handle for moving lies, and 11:00 is its lower edge.
  const [middle, end] = [at([2.35, 10.5]), at([2.6, 11])];
  expect(hand.isHandle(middle)).toBe(false);
  // False means that no drag follows: the long press on a block only chooses it, which brings up
  // the handles.
  expect(hand.hold(middle, { x: 1, y: 2 })).toBe(false);
  expect(calendar$.chosenBlock.get()).toEqual({ id: 'visit', column: 2, isByFinger: true });
  expect(actions.onBlockLongPress).toHaveBeenCalledWith(visit, { x: 1, y: 2 });

  expect([hand.isHandle(middle), hand.isHandle(end)]).toEqual([true, true]);
  expect(hand.pick(end, 'touch')).toBe('ns-resize');
  hand.drop(at([2.6, 12]));
  expect(actions.onTimeResize).toHaveBeenCalledWith('visit', span('visit', 2, 10, 12), visit);

  // The test never applies the reported resize to the layout, so the block still lasts from 10:00
  // to 11:00.
  hand.pick(middle, 'touch');
  hand.drop(at([4.35, 10.5]));
  expect(actions.onTimeMove).toHaveBeenCalledWith('visit', time(4, 10), visit);
  // The handles are shown where the block is now.
  expect(calendar$.chosenBlock.get()).toMatchObject({ id: 'visit', column: 4 });
});

it('keeps the day of a narrow block that a finger holds from the day before', () => {
  // Six blocks at the same time share the column's width, so the handle of the first one reaches
  // over the border into column 1. Held there, the block must still count as being held in its own
  // day.
  const beside = ['2', '3', '4', '5', '6'].map((id) => span(id, 2, 10, 11));
  const { hand, actions, at } = setUp({ spans: [visit, ...beside] });
  hand.hold(at([2.05, 10.5]), { x: 1, y: 2 });
  expect(hand.pick(at([1.95, 10.5]), 'touch')).toBe('move');
  hand.drop(at([1.95, 11.5]));
  expect(actions.onTimeMove).toHaveBeenCalledWith('visit', time(2, 11), visit);
});

it('hides the handles when a finger presses beside them', () => {
  const { hand, actions, calendar$, at } = setUp();
  hand.hold(at([2.35, 10.5]), { x: 1, y: 2 });
  hand.tap(at([5, 9]), 'touch');
  expect(calendar$.chosenBlock.get()).toBeNull();
  // The press is used up by hiding the handles; it must not also select time.
  expect(actions.onSelect).not.toHaveBeenCalled();
});

it('shows the handles at a finger’s press where blocks do not open, and forgets them with their block', () => {
  const { hand, actions, calendar$, geometry, at } = setUp({ actions: { onBlockPress: undefined } });
  hand.tap(at([2.35, 10.5]), 'mouse');
  expect(calendar$.chosenBlock.get()).toBeNull();
  hand.tap(at([2.35, 10.5]), 'touch');
  expect(calendar$.chosenBlock.get()).toEqual({ id: 'visit', column: 2, isByFinger: true });
  // With its block gone, the chosen one no longer counts, so this press selects at once instead of
  // just hiding handles.
  geometry.layout = [];
  hand.tap(at([2.35, 10.5]), 'touch');
  expect(actions.onSelect).toHaveBeenCalledOnce();
});

it('selects empty time with a finger after a long press', () => {
  const { hand, actions, at } = setUp();
  // On empty time there is nothing to choose, so `hold` answers true and the drag may begin. From
  // row 36.4 to 40.4 five rows are touched, which ends the selection at 10:15.
  expect(hand.hold(at([4.5, 9.1]), { x: 1, y: 2 })).toBe(true);
  hand.pick(at([4.5, 9.1]), 'touch');
  hand.drop(at([4.5, 10.1]));
  expect(actions.onSelect).toHaveBeenCalledWith(cells(4, 9, 10.25), true);
});

it('scrolls while a block is held near an edge, and moves the block along', () => {
  const { hand, actions, calendar$, geometry, drawFrame, at } = setUp();
  // The lower edge of the window is at 480, so the pointer rests 5 points above it. No further
  // `drag` follows; the frames alone must scroll and update the preview.
  const [start, edge] = [at([2.4, 10.5]), { x: 240, y: 475 }];
  hand.pick(start, 'mouse');
  hand.drag(edge);
  const row = () => calendar$.moveTargetCell.targetCell.row.get() ?? 0;
  const before = row();
  // Merely passing the edge must not scroll, so nothing happens in the first quarter of a second.
  for (let now = 0; now < 250; now += 16) drawFrame(now);
  expect(actions.scrollTo).not.toHaveBeenCalled();
  for (let now = 256; now < 1256; now += 16) drawFrame(now);
  expect(geometry.scrollY).toBeGreaterThan(1000);
  expect(row()).toBeGreaterThan(before + 20);

  // After a standstill it goes on from where it is, and stops at the end of the day.
  const reached = geometry.scrollY;
  // Almost eight seconds lie between these two frames. A distance taken from the whole gap would
  // make the grid leap.
  drawFrame(9000);
  expect(geometry.scrollY - reached).toBeLessThan(40);
  for (let now = 9016; now < 12_000; now += 16) drawFrame(now);
  // The furthest position shows the end of the day at the lower edge of the window.
  expect(geometry.scrollY).toBe(1920 - 480);

  hand.drop(edge);
  actions.scrollTo.mockClear();
  drawFrame(12_000);
  expect(actions.scrollTo).not.toHaveBeenCalled();
});

it('keeps the handles that a finger has shown when the focus leaves another block', () => {
  const { hand, calendar$, at } = setUp({ spans: [visit, leave] });
  hand.reach({ id: 'leave', column: 1 });
  hand.hold(at([2.2, 10.5]), { x: 0, y: 0 });
  const chosen = calendar$.chosenBlock.get();
  expect(chosen?.isByFinger).toBe(true);
  hand.reach(null);
  // `toBe` asks for the very same object: losing the focus must not even rewrite a choice made by
  // finger.
  expect(calendar$.chosenBlock.get()).toBe(chosen);
});

it('scales a pinch from the height that the rows had at its start', () => {
  const { hand, actions, geometry } = setUp();
  hand.pinch(1.5, { x: 0, y: 100 });
  // The zoom changes the rows during the pinch. The second scale still applies to the first
  // height, 20 * 2 = 40; only after `pinchEnd` does a new pinch start from 30 and reach 60.
  geometry.cellHeight = 30;
  hand.pinch(2, { x: 0, y: 100 });
  hand.pinchEnd();
  hand.pinch(2, { x: 0, y: 100 });
  expect(actions.zoomTo.mock.calls).toEqual([
    [30, 100],
    [40, 100],
    [60, 100],
  ]);
});

// A hovered cell and a chosen block exclude each other, so moving from one to the other has to
// clear the former. Leaving the grid, told by null, clears both and the pointer.
it('highlights what lies under the mouse', () => {
  const { hand, calendar$, at } = setUp();
  expect(hand.hover(at([4.5, 9.1]))).toBe('pointer');
  expect(calendar$.get()).toMatchObject({
    hoveredCell: { column: 4, row: 36 },
    chosenBlock: null,
    pointer: { x: 450 },
  });
  expect(hand.hover(at([2.3, 10.2]))).toBe('pointer');
  expect(calendar$.get()).toMatchObject({ hoveredCell: null, chosenBlock: { id: 'visit', column: 2 } });
  expect(hand.hover(at([2.3, 10.98]))).toBe('ns-resize');
  hand.hover(null);
  expect(calendar$.get()).toMatchObject({ hoveredCell: null, chosenBlock: null, pointer: null });
});

// A step is one column or one row: a day for the move, a quarter of an hour for the end. Both
// start from the visit as laid out, since the reported move isn't applied here.
it('moves and resizes by the arrows of a keyboard', () => {
  const { hand, actions } = setUp();
  const mark = { id: 'visit', column: 2 };
  hand.step(mark, 'move', { column: 1, row: 0 });
  hand.step(mark, 'end', { column: 0, row: 1 });
  expect(actions.onTimeMove).toHaveBeenCalledWith('visit', time(3, 10), visit);
  expect(actions.onTimeResize).toHaveBeenCalledWith('visit', span('visit', 2, 10, 11.25), visit);
});

// Two lanes share the 70 points beside the free strip, so 1.5 lies in the second one, `b`, and
// 1.95 in the strip, which belongs to neither. Both drags end in lane `a`, which must not change
// the lane of the cells.
it.each([
  ['in the lane in which the drag began, wherever it goes', [1.5, 9], [1.1, 10], 'b'],
  ['in no lane if the drag began beside them', [1.95, 9], [1.1, 10], undefined],
] as const)('selects cells %s', (_, from, to, lane) => {
  const { hand, actions, calendar$, at } = setUp({ grid: { lanes: { keys: ['a', 'b'], keyOf: () => 'a' } } });
  hand.hover(at(from));
  expect(calendar$.hoveredCell.get()?.lane).toBe(lane);
  hand.pick(at(from), 'mouse');
  hand.drag(at(to));
  hand.drop(at(to));
  const [cells] = actions.onSelect.mock.calls[0] ?? [];
  expect(cells).toHaveLength(5);
  expect(cells.every((cell: GridCell) => cell.lane === lane)).toBe(true);
});
