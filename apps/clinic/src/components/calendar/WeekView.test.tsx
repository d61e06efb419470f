/*
 * Tests the calendar through its public props, mostly by counting what is rendered again. Block
 * writes each of its renders to a shared log, which takeDrawn empties, so an expectation covers
 * only what happened since the last call. Sizes are faked and pages are built from plain spans,
 * which lets the tests work out positions by arithmetic: an hour is 100 points high at the usual
 * zoom. Gestures are sent as DOM events, and fake timers drive glides and delayed rendering.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { addDays } from 'date-fns';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { contiguousDayAxis } from './dayAxis';
import type { DayTimeSpan } from './dayTime';
import { WeekView } from './WeekView';
import type { CalendarPage, ConcreteTimeProps, WeekViewProps } from './weekView.types';

/** Two days of 200 points, rows of 25. */
const SIZE = { width: 485, height: 600, verticalHeaderWidth: 85 };
const zoom = { cellHeight: 25, minCellHeight: 18, maxCellHeight: 120 };
const DAYS = 2;
const SATURDAY = new Date(2026, 11, 19);

const drawn: string[] = [];
const Block = ({ timeSpan: { id, start, end }, isPreview }: ConcreteTimeProps) => {
  drawn.push(`${isPreview ? 'preview of ' : ''}${id} ${start.hours}:${start.minutes}-${end.hours}:${end.minutes}`);
  return null;
};
/** The blocks that were rendered since the last call. */
const takeDrawn = () => drawn.splice(0);

const item = (id: string, day: number, hours: number, length = 1): DayTimeSpan => ({
  id,
  start: { day, hours, minutes: 0 },
  end: { day, hours: hours + length, minutes: 0 },
});
/**
 * Page 0 begins on the Saturday and page 1 two days later. The days in the spans count from the
 * start of their own page, so day 0 is a different date on each.
 */
const pageAt = (index: number, ...spans: DayTimeSpan[]): CalendarPage => ({
  axis: contiguousDayAxis(addDays(SATURDAY, index * DAYS), DAYS),
  spans,
});
const labelOf = ({ id }: DayTimeSpan) => `item ${id}`;

/**
 * The horizontal header has no height, so while the grid is unscrolled and starts at midnight,
 * clientY is the distance from midnight: 250 is 2:30.
 */
const view = (props: Partial<WeekViewProps>) => (
  <LocaleProvider locale="ar-SY">
    <WeekView
      direction="rtl"
      minutePrecision={15}
      page={pageAt(0)}
      zoom={zoom}
      concreteTimeComponent={Block}
      blockLabel={labelOf}
      horizontalHeaderHeight={0}
      verticalHeaderWidth={SIZE.verticalHeaderWidth}
      {...props}
    />
  </LocaleProvider>
);

const scrolled = vi.fn();
beforeEach(() => {
  takeDrawn();
  scrolled.mockClear();
  // Every element reports the same 485 by 600 rectangle. Less the 85 of the vertical header, 400
  // points remain for two days.
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, SIZE.width, SIZE.height));
  Object.assign(Element.prototype, { scroll: scrolled, setPointerCapture: () => {} });
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

it('renders only the changed items again', () => {
  const page = pageAt(0, item('first', 0, 9), item('second', 0, 11), item('third', 1, 9));
  const { rerender } = render(view({ page }));
  expect(takeDrawn()).toHaveLength(3);
  // The other two spans stay the same objects. Copying them too would no longer show that an
  // unchanged item keeps its rendering.
  const spans = page.spans.map((span) => (span.id === 'second' ? item('second', 0, 12) : span));
  rerender(view({ page: { ...page, spans } }));
  expect(takeDrawn()).toEqual(['second 12:0-13:0']);
});

it('tells a covered block the height that is left above the first block over it, and a closure where it is free', () => {
  const room: Record<string, unknown> = {};
  const concreteTimeComponent = ({ timeSpan: { id = '' }, drawnHeight, isCovered, freeTop }: ConcreteTimeProps) => {
    room[id] = [drawnHeight, isCovered, ...(freeTop === undefined ? [] : [freeTop])];
    return null;
  };
  const laneRules = {
    isBehind: ({ id }: DayTimeSpan) => /cancelled/.test(id ?? ''),
    isBackdrop: ({ id }: DayTimeSpan) => id === 'closure',
  };
  const spans = [
    item('cancelled', 0, 9, 3),
    item('later', 0, 11),
    item('first', 0, 10),
    item('cancelled alone', 1, 9),
    item('closure', 1, 9, 4),
  ];
  render(view({ page: pageAt(0, ...spans), laneRules, concreteTimeComponent }));
  // The cancelled item lasts from 9 to 12, but the one at 10 covers it, which leaves 100 of its
  // 300 points, although the item at 11 comes earlier in the list. The closure is 400 points high
  // and its first hour is taken: 300 are free, starting at a quarter of its height.
  expect(room).toEqual({
    cancelled: [100, true],
    later: [100, false],
    first: [100, false],
    'cancelled alone': [100, false],
    closure: [300, false, 0.25],
  });
});

it('draws what begins before the shown hours, or ends after them, from their beginning and to their end', () => {
  const heights: Record<string, unknown> = {};
  const concreteTimeComponent = ({ timeSpan: { id = '' }, drawnHeight, freeTop }: ConcreteTimeProps) => {
    heights[id] = [drawnHeight, freeTop];
    return null;
  };
  const laneRules = { isBackdrop: ({ id }: DayTimeSpan) => id === 'closure' };
  const page = pageAt(
    0,
    item('early', 0, 8, 3),
    item('late', 0, 16, 3),
    item('closure', 1, 5, 15),
    item('visit', 1, 9),
  );
  const visibleTimeRange = { startMinute: 9 * 60, endMinute: 17 * 60 };
  render(view({ page, laneRules, concreteTimeComponent, visibleTimeRange }));
  // Only 9 to 17 is shown. The early item loses its hour before 9 and keeps 200 points; the late
  // one keeps 16 to 17. The closure is cut to 800 points, of which the visit takes the first 100,
  // so 700 are free from one eighth on.
  expect(heights).toEqual({
    early: [200, undefined],
    late: [100, undefined],
    closure: [700, 0.125],
    visit: [100, undefined],
  });
});

it('renders after a zoom only the blocks that have room to show more', () => {
  const page = pageAt(0, item('short', 0, 9), item('long', 1, 9, 2));
  // A block needs rendering only when its height crosses a step. From 25 to 30 per row, the short
  // one grows from 100 to 120 and stays below 220, while the long one grows from 200 to 240 and
  // passes it.
  const blockSteps = { heights: [0, 220], widths: [] };
  const { rerender } = render(view({ page, blockSteps }));
  takeDrawn();
  rerender(view({ page, blockSteps, zoom: { ...zoom, cellHeight: 30 } }));
  expect(takeDrawn()).toEqual(['long 9:0-11:0']);
});

it('renders only the preview during a drag, once a cell, and as long as the item is by now', () => {
  const onTimeMove = vi.fn();
  const page = pageAt(0, item('first', 0, 2), item('second', 0, 4), item('third', 1, 2));
  const { rerender } = render(view({ page, onTimeMove }));
  takeDrawn();

  const block = screen.getByRole('button', { name: 'item first' });
  const point = (type: string, clientY: number) => {
    // The event is a MouseEvent with the pointer fields added by hand. An x of 315 lies in the
    // first day, which covers 200 to 400 from the left, as the direction is rtl.
    const event = new MouseEvent(type, { bubbles: true, clientX: 315, clientY, buttons: 1 });
    fireEvent(block, Object.assign(event, { pointerType: 'mouse', isPrimary: true }));
  };
  point('pointerdown', 250);
  // Forty moves of one point give only three previews. The whole way of 40 points is 24 minutes,
  // which snaps to 30.
  for (let y = 251; y <= 290; y++) point('pointermove', y);
  expect(takeDrawn()).toEqual(['preview of first 2:0-3:0', 'preview of first 2:15-3:15', 'preview of first 2:30-3:30']);

  // The item grows to two hours while it is held. The preview must take its length from the
  // current page, not from the moment of the press.
  const spans = page.spans.map((span) => (span.id === 'first' ? item('first', 0, 2, 2) : span));
  rerender(view({ page: { ...page, spans }, onTimeMove }));
  expect(takeDrawn()).toContain('preview of first 2:30-4:30');
  point('pointerup', 290);
  expect(onTimeMove).toHaveBeenCalledTimes(1);
});

it('renders the shown page, then its neighbours half a day at a time, and none twice', async () => {
  vi.useFakeTimers();
  const pages = [-1, 0, 1, 2].map((index) => pageAt(index, item(`${index}a`, 0, 9), item(`${index}b`, 0, 11)));
  const [before, shown, after, later] = pages as [CalendarPage, CalendarPage, CalendarPage, CalendarPage];
  const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
  const idsDrawn = () => takeDrawn().map((text) => text.split(' ')[0]);

  const { rerender } = render(view({ page: shown, neighbours: { previous: before, next: after } }));
  expect(idsDrawn()).toEqual(['0a', '0b']);
  // The neighbours wait until the shown page is done: their first blocks come within 610 ms, their
  // second ones within another 110.
  await pass(610);
  expect(idsDrawn()).toEqual(['-1a', '1a']);
  await pass(110);
  expect(idsDrawn()).toEqual(['-1b', '1b']);

  rerender(view({ page: after, neighbours: { previous: shown, next: later } }));
  // The new page was already rendered as a neighbour and the old one stays as one, so moving on
  // costs no block at all. Only the page that is new to the set is rendered, later.
  expect(idsDrawn()).toEqual([]);
  await pass(610);
  expect(idsDrawn()).toEqual(['2a']);
});

it('opens the block under a press while its page still glides in', () => {
  vi.useFakeTimers();
  const onBlockPress = vi.fn();
  const [shown, next] = [pageAt(0), pageAt(1, item('first', 0, 2), item('second', 1, 2))] as const;
  const { rerender } = render(view({ page: shown, neighbours: { previous: pageAt(-1), next }, onBlockPress }));
  rerender(view({ page: next, neighbours: { previous: shown, next: pageAt(2) }, onBlockPress }));
  act(() => vi.advanceTimersByTime(100));

  const block = screen.getByRole('button', { name: 'item first' });
  // The track's current offset is read from its inline style, so that the press can be aimed at
  // where the block is now rather than where it will rest.
  const moved = block.closest<HTMLElement>('[style*=translate]')?.style.transform ?? '';
  const distance = Number(/translate\((.+?)px/.exec(moved)?.[1]);
  // Makes sure that the page is still on its way; otherwise the press would prove nothing about
  // gliding.
  expect(Math.abs(distance)).toBeGreaterThan(50);
  const point = (type: string) => {
    // The first of two days lies at the right.
    const event = new MouseEvent(type, { bubbles: true, clientX: 300 + distance, clientY: 250, buttons: 1, detail: 1 });
    fireEvent(block, Object.assign(event, { pointerType: 'mouse', isPrimary: true }));
  };
  point('pointerdown');
  act(() => vi.advanceTimersByTime(80));
  point('pointerup');
  point('click');
  expect(onBlockPress.mock.calls.map(([{ id }]) => id)).toEqual(['first']);
});

it('opens at the initial time, and scrolls once for each request', () => {
  const visibleTimeRange = { startMinute: 7 * 60, endMinute: 20 * 60 };
  const props = { initialScrollTime: [12, 0], visibleTimeRange } as const;
  const { rerender } = render(view(props));
  const offsets = () => scrolled.mock.calls.map(([{ top }]) => top);
  // The shown hours begin at 7, so 4.5 hours make 450 points: the view opens half an hour before
  // the initial time.
  const atHalfPastEleven = 450;
  expect(offsets()).toEqual([atHalfPastEleven]);
  const scrollToTimeRequest = { hours: 14, minutes: 0 };
  rerender(view({ ...props, scrollToTimeRequest }));
  rerender(view({ ...props, scrollToTimeRequest }));
  // Rendering again with the same request object doesn't scroll again. 14:00 lies 700 points down
  // and is placed a third of the way down the view, which gives an offset of 500.
  expect(offsets()).toEqual([atHalfPastEleven, 700 - SIZE.height / 3]);
});

it('keeps the same time in sight when it is zoomed and when hours are hidden', () => {
  const { rerender } = render(view({ initialScrollTime: [12, 0] }));
  const middle = SIZE.height / 2;
  // Turns the last scroll offset into the hour at half the view's height. An offset of 1,150 at
  // 100 points an hour gives 14.5; at 200 points an hour it takes 2,600 to keep that.
  const hourInMiddle = (firstHour: number, hourHeight: number) =>
    firstHour + (scrolled.mock.lastCall?.[0].top + middle) / hourHeight;
  const hour = hourInMiddle(0, 100);
  rerender(view({ zoom: { ...zoom, cellHeight: 50 } }));
  expect(hourInMiddle(0, 200)).toBeCloseTo(hour);
  const visibleTimeRange = { startMinute: 7 * 60, endMinute: 20 * 60 };
  rerender(view({ zoom: { ...zoom, cellHeight: 50 }, visibleTimeRange }));
  expect(hourInMiddle(7, 200)).toBeCloseTo(hour);
});

it('zooms by a pinch from the fitting height, though that is below the minimum', () => {
  vi.useFakeTimers();
  const onCellHeightChange = vi.fn();
  const page = pageAt(0, item('first', 0, 2));
  render(view({ page, zoom: { ...zoom, cellHeight: 0, onCellHeightChange } }));
  // Browsers report a pinch on a trackpad as a wheel event with `ctrlKey`.
  const event = new WheelEvent('wheel', { bubbles: true, cancelable: true, ctrlKey: true, deltaY: -10 });
  fireEvent(screen.getByRole('button', { name: 'item first' }), event);
  vi.runAllTimers();
  // A day has 96 rows of 15 minutes, so 600 points fit 6.25 each. The pinch multiplies this by
  // about 1.105, to 6.9, and must not jump to the minimum of 18.
  expect(onCellHeightChange.mock.lastCall?.[0]).toBeCloseTo((SIZE.height / 96) * Math.exp(0.1));
});

it('leaves out blocks out of view while it is zoomed, unless one has the focus', () => {
  vi.useFakeTimers();
  const page = pageAt(0, item('first', 0, 2), item('late', 0, 20), item('focused', 1, 20));
  render(view({ page, initialScrollTime: [0, 0], zoom: { ...zoom, minCellHeight: 1 } }));
  const shown = () => screen.getAllByRole('button').map((button) => button.getAttribute('aria-label'));
  // Removing a focused element would lose the focus, so this block has to stay although it is as
  // far out of view as the late one.
  screen.getByRole('button', { name: 'item focused' }).focus();
  const turnWheel = (deltaY: number) =>
    fireEvent(
      screen.getByRole('button', { name: 'item first' }),
      new WheelEvent('wheel', { bubbles: true, cancelable: true, ctrlKey: true, deltaY }),
    );
  turnWheel(-10);
  expect(shown()).toEqual(['item first', 'item focused']);
  // Now the whole day is in view.
  for (let turn = 0; turn < 20; turn++) turnWheel(50);
  expect(shown()).toEqual(['item first', 'item late', 'item focused']);
  for (let turn = 0; turn < 20; turn++) turnWheel(-50);
  expect(shown()).toEqual(['item first', 'item focused']);
  // Once the timers have run, the zoom counts as over and the blocks that were left out return,
  // even those out of view.
  act(() => vi.runAllTimers());
  expect(shown()).toEqual(['item first', 'item late', 'item focused']);
});

it('removes a page that has left once the next one has glided in', () => {
  vi.useFakeTimers();
  const pages = [-1, 0, 1, 2].map((index) => pageAt(index, item(`${index}`, 0, 9)));
  const [before, shown, after, later] = pages as [CalendarPage, CalendarPage, CalendarPage, CalendarPage];
  const { rerender, container } = render(view({ page: shown, neighbours: { previous: before, next: after } }));
  const pageCount = () => container.querySelectorAll('[aria-hidden][class*=flex-1]').length;
  const count = pageCount();
  rerender(view({ page: after, neighbours: { previous: shown, next: later } }));
  // The page before the old one is no longer a neighbour, but stays while the track moves, so for
  // a while there is one more than usual.
  expect(pageCount()).toBeGreaterThan(count);
  act(() => vi.advanceTimersByTime(600));
  expect(pageCount()).toBe(count);
});
