import { observable } from '@legendapp/state';
import { expect, it, vi } from 'vitest';
import type { CalendarState } from '../calendarState';
import { contiguousDayAxis } from '../dayAxis';
import type { DayTimeSpan } from '../dayTime';
import { layOutPage } from '../layOutPage';
import { createGridController } from './gridController';
import type { GridActions, GridGeometry } from './gridController.types';

/** `time(1, 9.5)`: half past nine in the second column. */
const time = (day: number, hours: number) => ({ day, hours: Math.floor(hours), minutes: (hours % 1) * 60 });
const span = (id: string, day: number, from: number, to: number, endDay = day): DayTimeSpan => ({
  id,
  start: time(day, from),
  end: time(endDay, to),
});

/** Seven days of 100 points, an hour of 80, scrolled to 08:00 and six hours high. */
const setUp = (changes: Partial<GridGeometry & GridActions> & { spans?: DayTimeSpan[] } = {}) => {
  const { spans = [span('visit', 2, 10, 11)], ...others } = changes;
  const axis = contiguousDayAxis(new Date(2026, 2, 1), 7);
  const calendar$ = observable<CalendarState>({
    direction: 'ltr',
    minutePrecision: 15,
    moveTargetCell: null,
    resizeTargetCell: null,
    selectedCells: null,
    chosenBlock: null,
    hoveredCell: null,
    pointer: null,
  });
  const geometry: GridGeometry = {
    direction: 'ltr',
    minutePrecision: 15,
    numColumns: 7,
    numRows: 96,
    cellWidth: 100,
    cellHeight: 20,
    firstVisibleRow: 0,
    lastVisibleRow: 96,
    scrollY: 640,
    viewportWidth: 700,
    viewportHeight: 480,
    layout: layOutPage({ page: { axis, spans }, heightOfOneMinute: 4 / 3 }),
    ...others,
  };
  const actions = {
    blockRules: () => ({}),
    onBlockPress: vi.fn(),
    onBlockLongPress: vi.fn(),
    onTimeMove: vi.fn(),
    onTimeResize: vi.fn(),
    onSelect: vi.fn(),
    scrollTo: vi.fn((y: number) => {
      geometry.scrollY = y;
    }),
    zoomTo: vi.fn(),
    zoomEnd: vi.fn(),
    ...others,
  };
  const frames: ((now: number) => void)[] = [];
  const hand = createGridController({ geometry: () => geometry, actions: () => actions, calendar$ }, (frame) =>
    frames.push(frame),
  );
  const drawFrame = (now: number) => {
    for (const frame of frames.splice(0)) frame(now);
  };
  /** A place in the window of the grid. */
  const at = (column: number, hours: number) => ({
    x: column * 100,
    y: (hours * 4 - geometry.firstVisibleRow) * geometry.cellHeight - geometry.scrollY,
  });
  return { hand, actions, calendar$, geometry, drawFrame, at };
};

it('moves a block by as much as the mouse', () => {
  const { hand, actions, calendar$, at } = setUp();
  expect(hand.pick(at(2.4, 10.4), 'mouse')).toBe('move');
  hand.drag(at(3.2, 12.4));
  expect(calendar$.moveTargetCell.get()).toMatchObject({
    id: 'visit',
    targetCell: { column: 3, row: 48 },
    preview: { start: time(3, 12), end: time(3, 13) },
  });
  hand.drop(at(3.2, 12.9));
  expect(actions.onTimeMove).toHaveBeenCalledWith('visit', time(3, 12.5), span('visit', 2, 10, 11));
  expect(calendar$.moveTargetCell.get()).toBeNull();
});
