/*
 * Moves a row along with the pointer by changing styles only, and reports its new index at the
 * end. The pointer's movements just record its height and start the drag; from then on `step` runs
 * once per frame, scrolling first and then placing the rows. Release, cancellation or the removal
 * of the row leads to `finish`, which ends the listening and lets the rows glide to their places.
 */
import { createEdgeScrolling } from '../scrolling/createEdgeScrolling';
import { findScroller } from '../scrolling/findScroller';
import { makeRoom } from './makeRoom';

/** Movements below this distance, in pixels, are a press. */
const SETS_OUT_AFTER = 4;
const SHIFT = '180ms cubic-bezier(0.2, 0, 0, 1)';
const LIFTED = ['z-[999]', 'rounded-md', 'bg-surface', 'opacity-90', 'shadow-md'];

/**
 * Measures the rows before and after `change`, then lets each glide over the difference: one that
 * went from 100 to 56 starts at `translateY(44px)`.
 */
const animate = (rows: HTMLElement[], change: () => void) => {
  const tops = rows.map((row) => row.getBoundingClientRect().top);
  change();
  if (matchMedia('(prefers-reduced-motion: reduce)').matches) return;
  rows.forEach((row, index) => {
    const distance = (tops[index] as number) - row.getBoundingClientRect().top;
    if (distance !== 0)
      row.animate({ transform: [`translateY(${distance}px)`, 'none'] }, { duration: 180, easing: 'ease-out' });
  });
};

/**
 * Drags a row by its handle until the pointer is released: the others make room, and near an edge the list scrolls. The
 * rows may change meanwhile. `drop` has to render the new order synchronously.
 */
export const dragRow = (stack: HTMLElement, row: HTMLElement, down: PointerEvent, drop: (to: number) => void) => {
  const end = new AbortController();
  const scroller = findScroller(stack);
  const scrollAt = createEdgeScrolling();
  // Where the pointer took hold of the row, so that the row doesn't jump to the pointer.
  const heldAt = down.clientY - row.getBoundingClientRect().top;
  let y = down.clientY;
  let isDragging = false;
  let to = 0;

  const rows = () => [...stack.children] as HTMLElement[];

  const follow = () => {
    // Layout positions leave out transforms, so the shifts of the last frame don't add up in this
    // one.
    const boxes = rows().map(({ offsetTop, offsetHeight }) => ({ top: offsetTop, height: offsetHeight }));
    const wanted = y - heldAt - stack.getBoundingClientRect().top;
    // Keeps the row within the list: a row of 40 in a list of 232 can have a top from 0 to 192.
    const top = Math.min(Math.max(0, wanted), stack.clientHeight - row.offsetHeight);
    const room = makeRoom(boxes, rows().indexOf(row), top - row.offsetTop);
    to = room.to;
    rows().forEach((other, index) => {
      other.style.transform = `translateY(${room.shifts[index]}px)`;
      // A transition on the dragged row would make it lag behind the pointer.
      other.style.transition = other === row ? '' : `transform ${SHIFT}`;
    });
  };

  const scroll = (now: number) => {
    // The root element's own box moves as the page scrolls, so the window's height is used for it.
    const view =
      scroller === document.documentElement ? { top: 0, bottom: innerHeight } : scroller.getBoundingClientRect();
    const { top, bottom } = stack.getBoundingClientRect();
    const { scrollTop: scrollY, scrollHeight: contentHeight } = scroller;
    const next = scrollAt(y - view.top, { viewportHeight: view.bottom - view.top, scrollY, contentHeight }, now);
    // Scrolls only as far as there are rows.
    if (next !== null && (next < scrollY ? top < view.top : bottom > view.bottom)) scroller.scrollTop = next;
  };

  const finish = (change: () => void) => {
    // Removes all the listeners below, which share this signal, even after a mere press.
    end.abort();
    if (!isDragging) return;
    isDragging = false;
    // The first measurement still includes the shifts, so each row glides on from where it was
    // seen.
    animate(rows(), () => {
      row.classList.remove(...LIFTED);
      for (const { style } of rows()) Object.assign(style, { transform: '', transition: '' });
      change();
    });
  };

  const step = (now: number) => {
    if (!isDragging) return;
    // A colleague may have removed the row.
    if (!row.isConnected) return finish(() => {});
    scroll(now);
    follow();
    requestAnimationFrame(step);
  };

  const on = <Name extends keyof WindowEventMap>(name: Name, heard: (event: WindowEventMap[Name]) => void) =>
    addEventListener(name, heard, { capture: true, signal: end.signal });
  on('pointermove', (event) => {
    if (event.pointerId !== down.pointerId) return;
    y = event.clientY;
    if (isDragging || Math.abs(y - down.clientY) < SETS_OUT_AFTER) return;
    isDragging = true;
    row.classList.add(...LIFTED);
    requestAnimationFrame(step);
  });
  on('pointerup', (event) => {
    if (event.pointerId !== down.pointerId) return;
    if (isDragging) {
      // Swallows the click after the drag, which would open the handle's menu.
      const swallow = (click: Event) => click.stopPropagation();
      addEventListener('click', swallow, { capture: true, once: true });
      // If no click follows the release, the listener must go, or it would swallow a later one.
      setTimeout(() => removeEventListener('click', swallow, { capture: true }));
      // The pointer may have moved since the last frame, so `to` is brought up to date before the
      // drop.
      follow();
    }
    finish(() => drop(to));
  });
  on('pointercancel', () => finish(() => {}));
};
