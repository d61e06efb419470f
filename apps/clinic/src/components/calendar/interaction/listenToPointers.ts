import { type Passage, scaleOfTurn, speedOf, WHEEL_PAUSE_MS } from '#/components/moving/pointers';
import type { GridPointer } from '../calendarState';
import { isOnControl, readMark } from './blockMark';
import type { GridCursor, GridListener } from './gridInput.types';
import { dragDistance, HOLD_MS, PRESS_DISTANCE } from './pressLimits';

type Point = { x: number; y: number };

/** What the pressed pointer has turned out to do; "over" if the grid ignores the rest of it. */
type Mode = 'up' | 'undecided' | 'dragging' | 'swiping' | 'pinching' | 'over';

const pointOf = ({ clientX, clientY }: MouseEvent): Point => ({ x: clientX, y: clientY });
const distance = (one: Point, other: Point) => Math.hypot(one.x - other.x, one.y - other.y);

/** Listens to all pointers over an element that is scrolled by `scrollY`. Returns a function that ends that. */
export const listenToPointers = (node: HTMLElement, listener: GridListener, scrollY: () => number) => {
  const end = new AbortController();
  const fingers = new Map<number, Point>();
  let mode: Mode = 'up';
  let pointer: GridPointer = 'mouse';
  let start: Point = { x: 0, y: 0 };
  let startedAt = 0;
  /** The window position of the upper left corner of the grid's visible part. */
  let corner: Point = { x: 0, y: 0 };
  let isOnHandle = false;
  /** Whether the click event that follows `pointerup` is a press on the grid. */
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

  // Thousands of elements inherit the grid's cursor: each change of it would cost frames. So over handles only the
  // element under the mouse gets one, and a drag shows its own on a cover.
  let handle: HTMLElement | undefined;
  const pointAt = (target: EventTarget | null, cursor: GridCursor) => {
    const isHandle = cursor === 'move' || cursor === 'ns-resize';
    if (handle) handle.style.cursor = '';
    handle = isHandle ? (target as HTMLElement) : undefined;
    (handle ?? node).style.cursor = cursor;
  };
  const cover = document.createElement('div');

  const pick = (pointerId: number) => {
    const cursor = listener.pick(from(start), pointer);
    if (!cursor) return;
    mode = 'dragging';
    cover.style.cssText = `position: absolute; inset: 0; cursor: ${cursor}`;
    node.append(cover);
    // Browsers show the cursor of what has captured the pointer, or of what lies under it: both are the cover.
    cover.setPointerCapture(pointerId);
  };

  /**
   * Whether a finger had rested for a long press before it moved. A busy page hears of movements late, of several at
   * once, and before the timer for the long press: only the time stamps of the movements tell.
   */
  const hasRested = (event: PointerEvent) => {
    const movements = event.getCoalescedEvents?.() ?? [];
    const setOut = movements.find((movement) => distance(start, pointOf(movement)) > PRESS_DISTANCE) ?? event;
    return setOut.timeStamp - startedAt >= HOLD_MS;
  };

  const hold = (pointerId: number) => {
    // The finger moved while the page was busy.
    if (mode !== 'undecided') return;
    mode = 'over';
    if (listener.hold(from(start), start)) pick(pointerId);
  };

  /** Cancels whatever goes on. */
  const stop = () => {
    clearTimeout(holding);
    if (mode === 'dragging') listener.cancel();
    if (mode === 'swiping') listener.release(0);
    if (mode === 'pinching') listener.pinchEnd();
    cover.remove();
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
    // Listeners that aren't passive may keep a touch or a wheel from scrolling.
    node.addEventListener(name, heard, { passive: false, signal: end.signal });

  on('pointerdown', (event) => {
    const { pointerId, pointerType, isPrimary, button, target } = event;
    isPress = false;
    isOnHandle = false;
    // A finger that was lifted over an element that had been removed meanwhile was never reported.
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
    // A second finger, while the first one is not the grid's, as on a control.
    if (!isPrimary) return;
    measure();
    start = pointOf(event);
    startedAt = event.timeStamp;
    pointer = pointerType === 'touch' || pointerType === 'pen' ? pointerType : 'mouse';
    mode = 'undecided';
    listener.down();
    // The start counts for the speed, since a quick flick may be reported only once more.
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
    // The button was released outside of the window, or while another one was down.
    if (pointerType === 'mouse' && mode !== 'up' && !(buttons & 1)) {
      stop();
      mode = 'up';
    }
    if (mode === 'up') {
      if (pointerType !== 'mouse') return;
      measure();
      pointAt(event.target, listener.hover(from(now)));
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
      // The browser does the vertical scrolling itself.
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
      cover.remove();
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
    // The second click of a double click must not undo the first.
    if (isPress && detail < 2) listener.tap(from(start), pointer);
    // A click by the keyboard or a screen reader has no pointer.
    else if (detail === 0 && mark) listener.press(mark);
    isPress = false;
  });

  on('contextmenu', (event) => {
    if (isOnControl(event.target, node)) return;
    // The long press of a finger was handled already, and no menu may open under a drag of the mouse.
    if (mode === 'dragging' || (mode !== 'up' && pointer !== 'mouse')) return event.preventDefault();
    measure();
    if (listener.menu(from(pointOf(event)), pointOf(event))) event.preventDefault();
  });

  on('wheel', (event) => {
    if (!event.ctrlKey) {
      // Scrolling moves the hovered block away from under the mouse.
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
    // Escape must not also close the dialog around the grid.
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
