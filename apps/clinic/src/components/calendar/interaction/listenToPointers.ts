import { type Passage, scaleOfTurn, speedOf, WHEEL_PAUSE_MS } from '#/components/moving/pointers';
import type { GridPointer } from '../calendarState';
import { isOnControl, readMark } from './blockMark';
import type { GridListener } from './gridInput.types';
import { dragDistance, HOLD_MS, PRESS_DISTANCE } from './pressLimits';

type Point = { x: number; y: number };

/** What the pointer that is down has turned out to do; "over" if it is nothing of ours. */
type Mode = 'up' | 'undecided' | 'dragging' | 'swiping' | 'pinching' | 'over';

const pointOf = ({ clientX, clientY }: MouseEvent): Point => ({ x: clientX, y: clientY });
const distance = (one: Point, other: Point) => Math.hypot(one.x - other.x, one.y - other.y);

/** Hears all pointers over a part of the page that is scrolled by `scrollY`. Returns what ends that. */
export const listenToPointers = (node: HTMLElement, listener: GridListener, scrollY: () => number) => {
  const end = new AbortController();
  const fingers = new Map<number, Point>();
  let mode: Mode = 'up';
  let pointer: GridPointer = 'mouse';
  let start: Point = { x: 0, y: 0 };
  let startedAt = 0;
  /** The upper left corner of what is shown. */
  let corner: Point = { x: 0, y: 0 };
  let isOnHandle = false;
  /** Whether the click that follows is a press on the grid. */
  let isPress = false;
  let holding: ReturnType<typeof setTimeout> | undefined;
  let swiped: Passage[] = [];
  let spread = 0;
  let wheel = { scale: 1, pause: undefined as ReturnType<typeof setTimeout> | undefined };

  const from = ({ x, y }: Point) => ({ x: x - corner.x, y: y - corner.y });
  const measure = () => {
    const { left, top } = node.getBoundingClientRect();
    corner = { x: left, y: top + scrollY() };
  };

  const pick = (pointerId: number) => {
    const cursor = listener.pick(from(start), pointer);
    if (!cursor) return;
    mode = 'dragging';
    node.setPointerCapture(pointerId);
    node.style.cursor = cursor;
  };

  /**
   * Whether a finger had rested before it moved. A busy page hears of a movement late, of several at once, and before the
   * timer for the rest: only the movements tell when they were made.
   */
  const hasRested = (event: PointerEvent) => {
    const movements = event.getCoalescedEvents?.() ?? [];
    const setOut = movements.find((movement) => distance(start, pointOf(movement)) > PRESS_DISTANCE) ?? event;
    return setOut.timeStamp - startedAt >= HOLD_MS;
  };

  const hold = (pointerId: number) => {
    // It set out while the page was busy.
    if (mode !== 'undecided') return;
    mode = 'over';
    if (listener.hold(from(start), start)) pick(pointerId);
  };

  /** Ends whatever goes on, without a result. */
  const stop = () => {
    clearTimeout(holding);
    if (mode === 'dragging') listener.cancel();
    if (mode === 'swiping') listener.release(0);
    if (mode === 'pinching') listener.pinchEnd();
    node.style.cursor = '';
    mode = 'over';
  };

  const pinch = () => {
    const [one, other] = [...fingers.values()];
    if (!one || !other) return;
    const apart = distance(one, other);
    spread ||= apart;
    listener.pinch(apart / spread, from({ x: (one.x + other.x) / 2, y: (one.y + other.y) / 2 }));
  };

  const on = <Name extends keyof HTMLElementEventMap>(name: Name, heard: (event: HTMLElementEventMap[Name]) => void) =>
    // Only so may a touch or a wheel be kept from scrolling.
    node.addEventListener(name, heard, { passive: false, signal: end.signal });

  on('pointerdown', (event) => {
    const { pointerId, pointerType, isPrimary, button, target } = event;
    isPress = false;
    isOnHandle = false;
    // One that left the screen over what was removed meanwhile has not been heard of.
    if (isPrimary) fingers.clear();
    if (button !== 0 || isOnControl(target, node)) return;
    if (pointerType === 'touch') fingers.set(pointerId, pointOf(event));
    if (fingers.size > 1) {
      stop();
      spread = 0;
      if (fingers.size > 2) return;
      mode = 'pinching';
      return pinch();
    }
    // The first finger scrolls.
    if (!isPrimary) return;
    measure();
    start = pointOf(event);
    startedAt = event.timeStamp;
    pointer = pointerType === 'touch' || pointerType === 'pen' ? pointerType : 'mouse';
    mode = 'undecided';
    listener.down();
    // A quick flick may be told of only once more.
    swiped = [{ x: start.x, time: startedAt }];
    isOnHandle = pointer !== 'mouse' && listener.isHandle(from(start));
    clearTimeout(holding);
    if (pointer !== 'mouse' && !isOnHandle)
      holding = setTimeout(() => requestAnimationFrame(() => hold(pointerId)), HOLD_MS);
  });

  on('pointermove', (event) => {
    const { pointerId, pointerType, isPrimary, timeStamp, buttons } = event;
    const now = pointOf(event);
    if (fingers.has(pointerId)) fingers.set(pointerId, now);
    if (mode === 'pinching') return pinch();
    if (!isPrimary) return;
    // Let go where nobody heard it, or while another button was down.
    if (pointerType === 'mouse' && mode !== 'up' && !(buttons & 1)) {
      stop();
      mode = 'up';
    }
    if (mode === 'up') {
      if (pointerType !== 'mouse') return;
      measure();
      node.style.cursor = listener.hover(from(now));
      return;
    }
    const travelled = distance(start, now);
    const isDirect = pointer === 'mouse' || isOnHandle;
    if (mode === 'undecided' && isDirect && travelled >= dragDistance(pointer)) pick(pointerId);
    const hasSetOut = travelled > PRESS_DISTANCE;
    if (hasSetOut) clearTimeout(holding);
    if (mode === 'undecided' && hasSetOut && !isDirect && hasRested(event)) hold(pointerId);
    if (mode === 'undecided' && hasSetOut) {
      const isSideways = Math.abs(now.x - start.x) > Math.abs(now.y - start.y);
      // Upwards and downwards the browser scrolls by itself.
      mode = pointer !== 'mouse' && isSideways ? 'swiping' : 'over';
    }
    if (mode === 'dragging') listener.drag(from(now));
    if (mode === 'swiping') {
      swiped.push({ x: now.x, time: timeStamp });
      listener.swipe(now.x - start.x);
    }
  });

  on('pointerup', (event) => {
    fingers.delete(event.pointerId);
    if (mode === 'pinching') stop();
    else if (event.isPrimary) {
      clearTimeout(holding);
      isPress = mode === 'undecided';
      if (mode === 'dragging') listener.drop(from(pointOf(event)));
      if (mode === 'swiping') listener.release(speedOf(swiped, event.timeStamp));
      node.style.cursor = '';
      mode = 'up';
    }
    if (fingers.size === 0) mode = 'up';
  });

  on('pointercancel', ({ pointerId }) => {
    fingers.delete(pointerId);
    stop();
    if (fingers.size === 0) mode = 'up';
  });

  on('pointerleave', ({ pointerType }) => {
    if (pointerType === 'mouse' && mode === 'up') listener.hover(null);
  });

  on('touchmove', (event) => {
    const isOurs = mode === 'dragging' || mode === 'swiping' || mode === 'pinching' || isOnHandle;
    if (isOurs && event.cancelable) event.preventDefault();
  });

  on('click', ({ detail, target }) => {
    if (isOnControl(target, node)) return;
    const mark = readMark(target);
    // Whoever presses twice out of habit doesn't mean to undo the first press.
    if (isPress && detail < 2) listener.tap(from(start), pointer);
    // The keyboard and readers of the screen press without a pointer.
    else if (detail === 0 && mark) listener.press(mark);
    isPress = false;
  });

  on('contextmenu', (event) => {
    if (isOnControl(event.target, node)) return;
    // A finger that rests has been heard already, and no menu may open under what a mouse is dragging.
    if (mode === 'dragging' || (mode !== 'up' && pointer !== 'mouse')) return event.preventDefault();
    measure();
    if (listener.menu(from(pointOf(event)), pointOf(event))) event.preventDefault();
  });

  on('wheel', (event) => {
    if (!event.ctrlKey) {
      // What was under the mouse is scrolled away from it.
      if (mode === 'up') listener.hover(null);
      return;
    }
    event.preventDefault();
    measure();
    clearTimeout(wheel.pause);
    wheel.scale *= scaleOfTurn(event);
    listener.pinch(wheel.scale, from(pointOf(event)));
    wheel.pause = setTimeout(() => {
      wheel = { scale: 1, pause: undefined };
      listener.pinchEnd();
    }, WHEEL_PAUSE_MS);
  });

  const cancelByKey = (event: KeyboardEvent) => {
    if (event.key !== 'Escape' || mode !== 'dragging') return;
    // The window around the grid stays open.
    event.stopImmediatePropagation();
    event.preventDefault();
    stop();
  };
  window.addEventListener('keydown', cancelByKey, { capture: true, signal: end.signal });

  return () => {
    stop();
    end.abort();
  };
};
