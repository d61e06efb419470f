/*
 * Drives `listenToZoom` with synthetic pointer and wheel events on a real DOM element, then checks
 * the zoom numbers and the two callbacks. The box is 400 by 400 at the page's origin, so client
 * coordinate 200 is the middle, and the square picture fills it at scale 1. Time is simulated
 * twice: `now` stamps the pointer events, while fake timers hold back the pause that ends a turn
 * of the wheel.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { listenToZoom } from './listenToZoom';
import { readZoom, setZoom, type ZoomNumbers } from './zoomNumbers';

/**
 * Stands in for an animated number. `glideTo` sets the value at once, so the tests can check where
 * a glide ends without waiting for it.
 */
const movingNumber = (value: number) => {
  const set = (next: number) => {
    value = next;
  };
  return { get: () => value, set, glideTo: set };
};

let numbers: ZoomNumbers;
let box: HTMLElement;
let stop: () => void;
const onPageDrag = vi.fn();
const onZoomed = vi.fn();

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  const [s, x, y, w, h, natW, natH] = [1, 0, 0, 400, 400, 100, 100].map(movingNumber) as [never, ...never[]];
  numbers = { s, x, y, w, h, natW, natH } as unknown as ZoomNumbers;
  box = document.body.appendChild(document.createElement('div'));
  // jsdom does no layout and would report an empty box, which would shift each point by half the
  // box.
  vi.spyOn(box, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 400, 400));
  stop = listenToZoom(box, numbers, { onPageDrag, onZoomed });
});
afterEach(() => {
  stop();
  box.remove();
  vi.useRealTimers();
});

/**
 * Grows across tests and is never reset; only differences between time stamps matter, and each
 * test starts a new listener.
 */
let now = 0;
/** A mouse event with the properties of a pointer event, which jsdom lacks. */
const point = (type: string, clientX: number, clientY: number, more: object = {}) => {
  now += 20;
  const event = new MouseEvent(type, { cancelable: true, clientX, clientY });
  Object.defineProperty(event, 'timeStamp', { value: now });
  box.dispatchEvent(Object.assign(event, { pointerId: 1, pointerType: 'mouse', isPrimary: true, ...more }));
};
const drag = (fromX: number, toX: number, more?: object) => {
  point('pointerdown', fromX, 200, more);
  // Several moves in between give the listener intermediate positions, as a real drag does.
  for (const part of [0.25, 0.5, 0.75, 1]) point('pointermove', fromX + (toX - fromX) * part, 200, more);
  point('pointerup', toX, 200, more);
};
const wheel = (deltaY: number, more: object = {}) => {
  const event = new WheelEvent('wheel', { deltaY, clientX: 300, clientY: 200, cancelable: true, ...more });
  box.dispatchEvent(event);
  return event;
};
const finger = { pointerType: 'touch' };

it('moves an unzoomed picture along with the mouse, and reports the drag, which may turn the page', () => {
  point('pointerdown', 200, 200);
  point('pointermove', 320, 200);
  // The drag starts in the middle and goes 120 to the right, beyond the tap reach, so x becomes 0
  // + 120.
  expect(readZoom(numbers)).toEqual({ s: 1, x: 120, y: 0 });
  point('pointerup', 320, 200);
  expect(onPageDrag).toHaveBeenCalledWith('end', 120, expect.any(Number));
  expect(readZoom(numbers)).toEqual({ s: 1, x: 0, y: 0 });
});

it('leaves a finger on an unzoomed picture to the browser, which scrolls the pages', () => {
  drag(200, 300, finger);
  expect(onPageDrag).not.toHaveBeenCalled();
  expect(readZoom(numbers)).toEqual({ s: 1, x: 0, y: 0 });
});

it('moves a zoomed picture up to its border, and turns the page by a drag from the edge of the box', () => {
  setZoom(numbers, { s: 2, x: 50, y: 0 });
  drag(200, 380, finger);
  // The drag would lead to 50 + 180 = 230, but at scale 2 the picture overflows by (800 - 400) / 2
  // = 200 on each side.
  expect(readZoom(numbers)).toEqual({ s: 2, x: 200, y: 0 });
  expect(onPageDrag).not.toHaveBeenCalled();
  // Starts at 10 - 200 = -190 from the middle, beyond the 160 where the edge begins, so it drags
  // the page and the picture returns to 200 afterwards.
  drag(10, 150, finger);
  expect(onPageDrag).toHaveBeenCalledWith('end', 140, expect.any(Number));
  expect(readZoom(numbers)).toEqual({ s: 2, x: 200, y: 0 });
});

it('zooms by two fingers, and moves the picture with the one that stays', () => {
  const other = { ...finger, pointerId: 2, isPrimary: false };
  point('pointerdown', 150, 200, finger);
  point('pointerdown', 250, 200, other);
  point('pointermove', 350, 200, other);
  // The fingers' distance grows from 100 to 200, which doubles the scale, and their middle moves
  // from 0 to 50, taking the picture along.
  expect(readZoom(numbers)).toEqual({ s: 2, x: 50, y: 0 });
  point('pointerup', 350, 200, other);
  expect(onZoomed).toHaveBeenLastCalledWith(true);
  point('pointermove', 130, 200, finger);
  // Lifting the second finger starts a new drag from the first one's place, so its 20 to the left
  // gives 50 - 20 = 30.
  expect(readZoom(numbers)).toEqual({ s: 2, x: 30, y: 0 });
  point('pointerup', 130, 200, finger);
});

it('shows the whole picture again when two fingers pinch it', () => {
  setZoom(numbers, { s: 1.5, x: 20, y: 0 });
  const other = { ...finger, pointerId: 2, isPrimary: false };
  point('pointerdown', 100, 200, finger);
  point('pointerdown', 300, 200, other);
  point('pointermove', 150, 200, other);
  point('pointerup', 150, 200, other);
  // The distance shrinks from 200 to 50, which asks for 1.5 / 4 = 0.375; the scale stops at 1,
  // where nothing overflows and x returns to 0.
  expect(readZoom(numbers)).toEqual({ s: 1, x: 0, y: 0 });
  expect(onZoomed).toHaveBeenLastCalledWith(false);
});

it.each([
  ['two quick taps', 0, 2.5],
  ['two slow taps', 700, 1],
])('after %s, %i ms apart, the scale is %s', (_, pause, scale) => {
  // A drag without distance is a tap of 100 ms. The second one ends 120 ms plus the pause after
  // the first: 120 is below the limit of 600, 820 is not.
  drag(200, 200);
  now += pause;
  drag(200, 200);
  expect(readZoom(numbers).s).toBe(scale);
});

it('zooms around the pointer, by the wheel of a mouse or two spreading fingers on a trackpad', () => {
  expect(wheel(-100).defaultPrevented).toBe(true);
  const { s, x } = readZoom(numbers);
  expect(s).toBeCloseTo(1.22, 2);
  // The pointer is 100 right of the middle. To keep that point in place, x must be 100 - 100 * s.
  expect(x).toBeCloseTo(-100 * (s - 1), 5);
  // The zoomed state is reported only once the wheel has paused, so the timer has to run first.
  vi.runAllTimers();
  expect(onZoomed).toHaveBeenCalledWith(true);
  wheel(-10, { ctrlKey: true });
  expect(readZoom(numbers).s).toBeGreaterThan(s);
});

it('moves a zoomed picture by two fingers on a trackpad', () => {
  setZoom(numbers, { s: 2, x: 0, y: 0 });
  wheel(12, { deltaX: 30 });
  expect(readZoom(numbers)).toEqual({ s: 2, x: -30, y: -12 });
});

it('turns the page once when two fingers move an unzoomed picture sideways on a trackpad', () => {
  for (let steps = 0; steps < 20; steps++) wheel(0, { deltaX: -40 });
  // The third step reaches 120, more than a quarter of the width, and turns the page. The other 17
  // are ignored as inertia, since no pause passes between them.
  expect(onPageDrag).toHaveBeenCalledOnce();
  expect(onPageDrag.mock.lastCall?.[1]).toBeGreaterThan(100);
});
