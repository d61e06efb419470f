import { isOfTrackpad, type Passage, scaleOfTurn, speedOf, WHEEL_PAUSE_MS } from '#/components/moving/pointers';
import type { OnPageDrag } from '../ViewerProps';
import {
  clampZoom,
  DOUBLE_TAP_MS,
  FITTED,
  isPageDrag,
  MIN_SCALE,
  type Point,
  type Zoom,
  zoomAt,
  zoomByDoubleTap,
} from './zoom';
import { glideToZoom, readSizes, readZoom, setZoom, type ZoomNumbers } from './zoomNumbers';

type ZoomListener = { onZoomed: (isZoomed: boolean) => void; onPageDrag: OnPageDrag };

/** A pointer that moves further isn't tapping. */
const TAP_REACH = 8;
/** How far apart the two taps of a double tap may be. */
const SECOND_TAP_REACH = 40;

/** What the pointers that are down do: "page" drags the page to another one, "none" leaves them to the browser. */
type Mode = 'up' | 'tap' | 'move' | 'page' | 'pinch' | 'none';

const distance = (one: Point, other: Point) => Math.hypot(one.x - other.x, one.y - other.y);
const middle = (one: Point, other: Point) => ({ x: (one.x + other.x) / 2, y: (one.y + other.y) / 2 });

/** Zooms and moves a picture by the pointers and the wheel over its box. Returns a function that ends that. */
export const listenToZoom = (box: HTMLElement, numbers: ZoomNumbers, listener: ZoomListener) => {
  const end = new AbortController();
  const pointers = new Map<number, Point>();
  let mode: Mode = 'up';
  let start = { at: { x: 0, y: 0 }, time: 0, zoom: FITTED, spread: 1 };
  let passages: Passage[] = [];
  let lastTap = { at: { x: 0, y: 0 }, time: Number.NEGATIVE_INFINITY };
  let wheel = { mode: 'still' as 'still' | 'zoom' | 'move' | 'page' | 'over', across: 0 };
  let pause: ReturnType<typeof setTimeout> | undefined;

  /** Where a pointer is, from the middle of the box. */
  const pointOf = ({ clientX, clientY }: MouseEvent): Point => {
    const { left, top, width, height } = box.getBoundingClientRect();
    return { x: clientX - left - width / 2, y: clientY - top - height / 2 };
  };
  const tellZoom = () => listener.onZoomed(readZoom(numbers).s > MIN_SCALE);
  const glide = (zoom: Zoom) => {
    glideToZoom(numbers, zoom);
    listener.onZoomed(zoom.s > MIN_SCALE);
  };
  const move = (zoom: Zoom) => setZoom(numbers, clampZoom(readSizes(numbers), zoom));

  const begin = (time: number) => {
    const [one, other] = [...pointers.values()];
    if (!one) return;
    const at = other ? middle(one, other) : one;
    start = { at, time, zoom: readZoom(numbers), spread: other ? distance(one, other) : 1 };
    passages = [{ x: at.x, time }];
  };

  const stop = () => {
    if (mode === 'page') glideToZoom(numbers, start.zoom);
    if (mode === 'pinch' && readZoom(numbers).s <= MIN_SCALE) glideToZoom(numbers, FITTED);
    if (mode === 'pinch') tellZoom();
  };

  const tap = (at: Point, time: number) => {
    const isSecond = time - lastTap.time < 2 * DOUBLE_TAP_MS && distance(at, lastTap.at) < SECOND_TAP_REACH;
    lastTap = { at, time: isSecond ? Number.NEGATIVE_INFINITY : time };
    if (isSecond) glide(zoomByDoubleTap(readSizes(numbers), readZoom(numbers), at));
  };

  const on = <Name extends keyof HTMLElementEventMap>(name: Name, heard: (event: HTMLElementEventMap[Name]) => void) =>
    // Not passive, since a passive listener can't keep touches and the wheel from scrolling.
    box.addEventListener(name, heard, { passive: false, signal: end.signal });

  on('pointerdown', (event) => {
    if (event.button !== 0) return;
    // There may be pointers whose end was never reported.
    if (event.isPrimary) pointers.clear();
    pointers.set(event.pointerId, pointOf(event));
    stop();
    begin(event.timeStamp);
    mode = pointers.size === 1 ? 'tap' : pointers.size === 2 ? 'pinch' : 'none';
  });

  on('pointermove', (event) => {
    if (!pointers.has(event.pointerId)) return;
    const at = pointOf(event);
    pointers.set(event.pointerId, at);
    if (mode === 'pinch') {
      const [one = at, other = at] = [...pointers.values()];
      const scale = (start.zoom.s * distance(one, other)) / start.spread;
      setZoom(numbers, zoomAt(readSizes(numbers), start.zoom, scale, start.at, middle(one, other)));
    }
    if (mode === 'tap' && distance(at, start.at) > TAP_REACH) {
      const isFinger = event.pointerType !== 'mouse';
      // Under a finger, the browser scrolls the pages itself, unless the picture is zoomed.
      if (isFinger && start.zoom.s <= MIN_SCALE) mode = 'none';
      else mode = isPageDrag(readSizes(numbers), start.zoom, start.at.x) ? 'page' : 'move';
      box.setPointerCapture(event.pointerId);
    }
    const x = start.zoom.x + at.x - start.at.x;
    if (mode === 'page') {
      passages.push({ x: at.x, time: event.timeStamp });
      numbers.x.set(x);
    }
    if (mode === 'move') move({ s: start.zoom.s, x, y: start.zoom.y + at.y - start.at.y });
  });

  on('pointerup', (event) => {
    if (!pointers.delete(event.pointerId)) return;
    const at = pointOf(event);
    stop();
    if (mode === 'tap' && event.timeStamp - start.time < DOUBLE_TAP_MS) tap(at, event.timeStamp);
    if (mode === 'page') listener.onPageDrag('end', at.x - start.at.x, speedOf(passages, event.timeStamp));
    // The finger that stays after two have zoomed goes on moving the picture.
    mode = pointers.size === 0 ? 'up' : mode === 'pinch' && readZoom(numbers).s > MIN_SCALE ? 'move' : 'none';
    begin(event.timeStamp);
  });

  on('pointercancel', ({ pointerId }) => {
    pointers.delete(pointerId);
    stop();
    mode = pointers.size === 0 ? 'up' : 'none';
  });

  on('touchmove', (event) => {
    // The browser must not scroll a zoomed picture away, not even before `ZoomInput` has rendered `touch-none`.
    const isOurs = mode !== 'none' && (event.touches.length > 1 || mode !== 'tap' || start.zoom.s > MIN_SCALE);
    if (isOurs && event.cancelable) event.preventDefault();
  });

  /** A mouse's wheel zooms. On a trackpad two fingers move a zoomed picture, or turn the page; spread, they zoom. */
  on('wheel', (event) => {
    event.preventDefault();
    const zoom = readZoom(numbers);
    const isSideways = Math.abs(event.deltaX) > Math.abs(event.deltaY);
    if (wheel.mode === 'still') {
      const isMoving = zoom.s > MIN_SCALE && (isSideways || isOfTrackpad(event));
      wheel = { mode: event.ctrlKey ? 'zoom' : isMoving ? 'move' : isSideways ? 'page' : 'zoom', across: 0 };
    }
    clearTimeout(pause);
    pause = setTimeout(() => {
      if (wheel.mode === 'zoom') tellZoom();
      wheel.mode = 'still';
    }, WHEEL_PAUSE_MS);
    if (wheel.mode === 'zoom')
      setZoom(numbers, zoomAt(readSizes(numbers), zoom, zoom.s * scaleOfTurn(event), pointOf(event)));
    if (wheel.mode === 'move') move({ s: zoom.s, x: zoom.x - event.deltaX, y: zoom.y - event.deltaY });
    if (wheel.mode !== 'page') return;
    wheel.across -= event.deltaX;
    if (Math.abs(wheel.across) <= numbers.w.get() / 4) return;
    // Inertia: a trackpad goes on for a while after the fingers have left it.
    wheel.mode = 'over';
    listener.onPageDrag('end', wheel.across, 0);
  });

  return () => {
    clearTimeout(pause);
    end.abort();
  };
};
