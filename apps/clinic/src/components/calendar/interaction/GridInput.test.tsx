/*
 * Fires DOM pointer, click, touch and key events at a rendered grid and checks which calls its
 * listener gets, so that distance, timing and focus are tested without a calendar. `setUp` gives a
 * test fresh mocks to inspect, and `point` sends one event in window coordinates. The order of
 * events matters as in a browser: a pointerdown opens a gesture, later events are judged by its
 * place and time, and a click follows the pointerup. The clock is faked, so a finger rests only
 * when a test moves time on.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { View } from 'react-native';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { BlockButton } from './BlockButton';
import { GridInput } from './GridInput';
import type { GridListener } from './gridInput.types';

/** Renders a grid that is scrolled by 100, and whose upper left corner lies at 20, 50. */
const setUp = () => {
  // The default answers let gestures go ahead: `hold` returns true, so a finger that rests begins
  // a drag, and `pick` returns the cursor of a move. Tests override single answers.
  const listener = {
    down: vi.fn(),
    isHandle: vi.fn(() => false),
    hold: vi.fn(() => true),
    pick: vi.fn(() => 'move' as const),
    drag: vi.fn(),
    drop: vi.fn(),
    cancel: vi.fn(),
    tap: vi.fn(),
    menu: vi.fn(() => true),
    press: vi.fn(),
    remove: vi.fn(),
    reach: vi.fn(),
    step: vi.fn(),
    swipe: vi.fn(),
    release: vi.fn(),
    pinch: vi.fn(),
    pinchEnd: vi.fn(),
    hover: vi.fn(() => 'pointer' as const),
  } satisfies GridListener;
  render(
    <GridInput listener={listener} scrollY={() => 100} testID="grid">
      <View>
        <View testID="block">
          <View role="button" aria-label="tick off" />
        </View>
        <BlockButton id="visit" column={2} label="visit" />
      </View>
    </GridInput>,
  );
  const grid = screen.getByTestId('grid');
  // The box is that of the whole content, which begins 100 above the visible corner: 50 - 100 =
  // -50. A pointer at 120, 80 is thus at 100, 30 in the grid's window.
  vi.spyOn(grid, 'getBoundingClientRect').mockReturnValue(new DOMRect(20, -50, 700, 1920));
  return { listener, grid };
};

/** jsdom's pointer events lack some of their properties, which are added here. */
const point = (on: Element, type: string, x: number, y: number, more: object = {}) => {
  const event = new MouseEvent(type, {
    bubbles: true,
    cancelable: true,
    clientX: x,
    clientY: y,
    buttons: 1,
    detail: 1,
  });
  // `more` comes last, so that it can turn the default primary finger into a mouse or a second
  // finger.
  fireEvent(on, Object.assign(event, { pointerId: 1, pointerType: 'touch', isPrimary: true, ...more }));
  return event;
};

beforeEach(() => {
  vi.useFakeTimers();
  // Gives elements the method for capturing a pointer, which would otherwise throw where jsdom
  // lacks it.
  Object.assign(Element.prototype, { setPointerCapture: () => {} });
});
afterEach(() => {
  vi.useRealTimers();
});

it.each([
  ['a short touch', 6, 100, 1],
  ['a touch that moved', 11, 100, 0],
  ['a touch that rested', 0, 500, 0],
])('decides whether %s is a press', (_, moved, restMs, presses) => {
  const { listener, grid } = setUp();
  // No drag begins after the rest, so the third case shows that a long touch isn't a press even
  // when nothing else came of it.
  listener.hold.mockReturnValue(false);
  point(grid, 'pointerdown', 120, 80);
  point(grid, 'pointermove', 120, 80 + moved);
  vi.advanceTimersByTime(restMs);
  point(grid, 'pointerup', 120, 80 + moved);
  point(grid, 'click', 120, 80 + moved);
  expect(listener.tap).toHaveBeenCalledTimes(presses);
  // The reported place is where the finger came down, not where it was lifted 6 points lower.
  if (presses) expect(listener.tap).toHaveBeenCalledWith({ x: 100, y: 30 }, 'touch');
});

it('keeps the page from scrolling only while a finger drags', () => {
  const { listener, grid } = setUp();
  // `fireEvent` returns false when a handler called `preventDefault`, which is what keeps the
  // browser from scrolling.
  const isKept = () => !fireEvent(grid, new Event('touchmove', { cancelable: true }));
  point(grid, 'pointerdown', 120, 80);
  expect(isKept()).toBe(false);
  vi.advanceTimersByTime(500);
  expect(listener.pick).toHaveBeenCalledWith({ x: 100, y: 30 }, 'touch');
  expect(isKept()).toBe(true);
  point(grid, 'pointercancel', 0, 0);
  expect(listener.cancel).toHaveBeenCalledOnce();
  expect(isKept()).toBe(false);
});

it.each([
  ['rested first', 500, 1, 0],
  ['moved at once', 20, 0, 1],
])('understands a finger that %s, also where a busy page hears of it late', (_, restMs, drags, swipes) => {
  const { listener, grid } = setUp();
  const cameDownAt = Date.now();
  // Setting the time moves the clock to 600 ms without running timers. Only the time stamp of the
  // coalesced movement tells when the finger really set out: after 500 ms it is a drag, after 20
  // ms a swipe.
  point(grid, 'pointerdown', 120, 80);
  // The timer that notices a resting finger is late, too.
  vi.setSystemTime(cameDownAt + 600);
  const setOut = { clientX: 140, clientY: 80, timeStamp: cameDownAt + restMs };
  point(grid, 'pointermove', 180, 80, { getCoalescedEvents: () => [setOut] });
  expect(listener.drag).toHaveBeenCalledTimes(drags);
  expect(listener.swipe).toHaveBeenCalledTimes(swipes);
});

it('counts the slight roll of a thumb on a handle as a press', () => {
  const { listener, grid } = setUp();
  listener.isHandle.mockReturnValue(true);
  // The calls add up over both pulls: 8 points give the one tap, and 11 points give the one drop
  // without another tap.
  const pull = (down: number) => {
    point(grid, 'pointerdown', 50, 50);
    for (const type of ['pointermove', 'pointerup', 'click']) point(grid, type, 50, 50 + down);
  };
  pull(8);
  expect(listener.tap).toHaveBeenCalledOnce();
  expect(listener.pick).not.toHaveBeenCalled();
  pull(11);
  expect(listener.tap).toHaveBeenCalledOnce();
  expect(listener.drop).toHaveBeenCalledOnce();
});

// Pointer 2 is primary as well, which a browser reports only when no other finger of that kind is
// down. So pointer 1 must be forgotten, or the movement from 50 to 80 would be taken for a pinch.
it('still swipes with one finger after the lifting of another was never reported', () => {
  const { listener, grid } = setUp();
  point(grid, 'pointerdown', 50, 50);
  for (const [type, x] of [
    ['pointerdown', 50],
    ['pointermove', 80],
    ['pointerup', 80],
  ] as const)
    point(grid, type, x, 50, { pointerId: 2 });
  expect(listener.swipe).toHaveBeenCalledWith(30);
  expect(listener.release).toHaveBeenCalledOnce();
  expect(listener.pinch).not.toHaveBeenCalled();
});

it('ends a drag when a second finger comes down, and zooms', () => {
  const { listener, grid } = setUp();
  point(grid, 'pointerdown', 120, 100);
  vi.advanceTimersByTime(500);
  point(grid, 'pointerdown', 120, 200, { pointerId: 2, isPrimary: false });
  expect(listener.cancel).toHaveBeenCalledOnce();
  point(grid, 'pointermove', 120, 300, { pointerId: 2, isPrimary: false });
  // The fingers were 100 apart and are now 200 apart, hence the scale of 2. Their centre has moved
  // along to 200 in the window, which is 150 in the grid.
  expect(listener.pinch).toHaveBeenLastCalledWith(2, { x: 100, y: 150 });
  point(grid, 'pointerup', 120, 100);
  expect(listener.pinchEnd).toHaveBeenCalledOnce();
  // The finger that is left after a pinch must not finish the drag that was cancelled before.
  point(grid, 'pointerup', 120, 300, { pointerId: 2, isPrimary: false });
  expect(listener.drop).not.toHaveBeenCalled();
});

it('cancels a drag by Escape without closing the dialog around the grid', () => {
  const { listener, grid } = setUp();
  const heard = vi.fn();
  // Listens where a dialog around the grid might. The first Escape must end there unheard; the
  // second, with no drag left, must come through.
  document.addEventListener('keydown', heard, { once: true });
  const mouse = { pointerType: 'mouse' };
  point(grid, 'pointerdown', 120, 80, mouse);
  point(grid, 'pointermove', 140, 80, mouse);
  fireEvent.keyDown(grid, { key: 'Escape' });
  expect(listener.cancel).toHaveBeenCalledOnce();
  expect(heard).not.toHaveBeenCalled();
  point(grid, 'pointerup', 140, 80, mouse);
  expect(listener.drop).not.toHaveBeenCalled();
  fireEvent.keyDown(grid, { key: 'Escape' });
  expect(heard).toHaveBeenCalledOnce();
});

it('shows the cursor of a drag above all blocks, and uncovers them when it ends', () => {
  const { grid } = setUp();
  const mouse = { pointerType: 'mouse' };
  // Looks for inline cursors on elements inside the grid, so an empty list means that the cover is
  // gone.
  const cursors = () => [...grid.querySelectorAll<HTMLElement>('[style*=cursor]')].map(({ style }) => style.cursor);
  for (const end of ['pointerup', 'pointercancel']) {
    point(grid, 'pointerdown', 120, 80, mouse);
    point(grid, 'pointermove', 140, 80, mouse);
    expect(cursors()).toEqual(['move']);
    point(grid, end, 140, 80, mouse);
    expect(cursors()).toEqual([]);
  }
});

it('leaves a press on a control to that, and focuses the block at a press beside it', () => {
  const { listener } = setUp();
  const press = (on: Element) => {
    for (const type of ['pointerdown', 'mousedown', 'pointerup', 'click']) point(on, type, 120, 80);
  };
  press(screen.getByRole('button', { name: 'tick off' }));
  expect(listener.tap).not.toHaveBeenCalled();
  // The block's button is a sibling of this content, not its ancestor, so a browser wouldn't focus
  // it by itself.
  press(screen.getByTestId('block'));
  expect(listener.tap).toHaveBeenCalledOnce();
  expect(screen.getByRole('button', { name: 'visit' })).toBe(document.activeElement);
});

it('removes the handles from a block only once the focus has arrived elsewhere', () => {
  const { listener } = setUp();
  const next = document.body.appendChild(document.createElement('button'));
  screen.getByRole('button', { name: 'visit' }).focus();
  const focused: (Element | null)[] = [];
  // Set only after the first focus, so that just the call for leaving the block is recorded, along
  // with the element that had the focus at that moment.
  listener.reach.mockImplementation(() => focused.push(document.activeElement));
  next.focus();
  vi.runAllTimers();
  expect(focused).toEqual([next]);
  // It was appended to the body itself, outside the container that the testing library cleans up.
  next.remove();
});

it('takes the focus from a block of a page that is no longer shown, though a dialog has given it back', () => {
  setUp();
  const block = screen.getByRole('button', { name: 'visit' });
  block.focus();
  expect(document.activeElement).toBe(block);
  block.blur();
  // The hidden element lies inside the grid, as a neighbouring page does. In the next test it lies
  // around the grid, and there the focus must stay.
  block.parentElement?.setAttribute('aria-hidden', 'true');
  block.focus();
  expect(document.activeElement).not.toBe(block);
});

it('lets a block have the focus again while a closing dialog still hides the whole application', () => {
  const { grid } = setUp();
  grid.parentElement?.setAttribute('aria-hidden', 'true');
  // Queries by role skip hidden elements unless `hidden` is set.
  const block = screen.getByRole('button', { name: 'visit', hidden: true });
  block.focus();
  expect(document.activeElement).toBe(block);
});

it('opens a block by a click without a pointer, as of the keyboard', () => {
  const { listener } = setUp();
  screen.getByRole('button', { name: 'visit' }).click();
  // The column arrives as a number, though the data attribute holds text.
  expect(listener.press).toHaveBeenCalledWith({ id: 'visit', column: 2 });
});
