/*
 * Lets a mouse draw a selection box in browsers and reports the ids of the cells it overlaps. The
 * hook waits for a press on free space and passes it to `drawBox`, which follows the pointer on
 * the window and, once it has moved far enough, recomputes the box in each animation frame. Both
 * corners are kept in the coordinates of the scrolled content, so the box grows when the list
 * scrolls under a resting mouse. One `AbortController` for each drag removes its listeners, stops
 * its frames and clears the box.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { NO_ITEM_CLICK } from '#/components/files/noItemClick';
import { createEdgeScrolling } from '#/components/scrolling/createEdgeScrolling';
import { findScroller } from '#/components/scrolling/findScroller';
import { isSameContent } from '#/utils/isSameContent';
import { type Box, boxFromPoints, collectHits } from './marquee';
import type { useMarqueeSelection as onPhones } from './useMarqueeSelection';

/** A mouse that moves less is clicking. */
const DRAG_THRESHOLD_PX = 4;
const CONTROLS = `button, a, input, textarea, [role="button"], ${NO_ITEM_CLICK}`;

const cellsOf = (mark: string) => `[data-testid^="${mark}"]`;

type Drag = {
  area: HTMLElement;
  scroller: HTMLElement;
  mark: string;
  down: PointerEvent;
  onBox: (box: Box | null) => void;
  onHits: (ids: string[]) => void;
};

/** Follows a mouse that went down beside the documents, until its button is let go. */
const drawBox = ({ area, scroller, mark, down, onBox, onHits }: Drag, ended: AbortController) => {
  const scrollAt = createEdgeScrolling();
  /** Where cells lie in the scrolled content. The list removes those out of sight, but the box still touches them. */
  const cells = new Map<string, Box>();
  let { clientX: x, clientY: y } = down;
  let isDrawing = false;
  let hits: string[] = [];

  const inContent = (
    { left, top, right, bottom }: Box,
    { left: fromX, top: fromY } = scroller.getBoundingClientRect(),
  ) => {
    // With the scroller's edge at 100 and a scroll offset of 300, a point at 150 in the window
    // lies at 350 in the content.
    const [acrossBy, downBy] = [scroller.scrollLeft - fromX, scroller.scrollTop - fromY];
    return { left: left + acrossBy, top: top + downBy, right: right + acrossBy, bottom: bottom + downBy };
  };
  // Converted once, at the press, so that later scrolling doesn't move this corner.
  const start = inContent(boxFromPoints(x, y, x, y));

  const step = (now: number) => {
    // A frame may already be requested when the drag ends. Without this check it would bring the
    // box back and keep requesting more.
    if (ended.signal.aborted) return;
    const view = scroller.getBoundingClientRect();
    const { scrollTop: scrollY, scrollHeight: contentHeight } = scroller;
    // Asked in each frame and not just after a move, so that scrolling can go on while the mouse
    // rests.
    const next = scrollAt(y - view.top, { viewportHeight: view.height, scrollY, contentHeight }, now);
    if (next !== null) scroller.scrollTop = next;

    // Comes after the scrolling, so that the box and the cells are measured at the new offset.
    const end = inContent(boxFromPoints(x, y, x, y), view);
    const box = boxFromPoints(start.left, start.top, end.left, end.top);
    for (const cell of area.querySelectorAll<HTMLElement>(cellsOf(mark))) {
      cells.set((cell.dataset.testid as string).slice(mark.length), inContent(cell.getBoundingClientRect(), view));
    }
    const touched = collectHits(
      box,
      Array.from(cells, ([id, rect]) => ({ id, rect })),
    );
    // Frames go on while nothing changes, but the caller hears only of a different set of hits.
    if (!isSameContent(touched, hits)) onHits(touched);
    hits = touched;

    // The box is placed from the area's corner, which needn't be where the scrolled content
    // begins.
    const corner = inContent(area.getBoundingClientRect(), view);
    onBox(
      boxFromPoints(box.left - corner.left, box.top - corner.top, box.right - corner.left, box.bottom - corner.top),
    );
    requestAnimationFrame(step);
  };

  const on = <Name extends keyof WindowEventMap>(name: Name, heard: (event: WindowEventMap[Name]) => void) =>
    addEventListener(name, heard, { capture: true, signal: ended.signal });
  on('pointermove', (event) => {
    x = event.clientX;
    y = event.clientY;
    // A move by (2, 3) is about 3.6 pixels and still a click; (3, 3) is about 4.2 and starts the
    // box.
    if (isDrawing || Math.hypot(x - down.clientX, y - down.clientY) < DRAG_THRESHOLD_PX) return;
    isDrawing = true;
    // Clears the former selection, even if the box touches nothing.
    onHits(hits);
    requestAnimationFrame(step);
  });
  addEventListener('selectstart', (event) => event.preventDefault(), { capture: true, signal: ended.signal });
  const finish = () => ended.abort();
  on('pointerup', finish);
  on('pointercancel', finish);
  // Runs for a released button as well as for the cleanup of the hook.
  ended.signal.addEventListener('abort', () => onBox(null));
};

/** Whether the mouse went down on free space: on no control, no document, and no scrollbar. */
const isFree = ({ target, clientX }: PointerEvent, scroller: HTMLElement, cells: string) => {
  // `clientLeft` includes a scrollbar on the left, as right-to-left pages can have, so a press
  // there gives a negative number.
  const across = clientX - scroller.getBoundingClientRect().left - scroller.clientLeft;
  const isOnScrollbar = across < 0 || across > scroller.clientWidth;
  return (
    scroller.contains(target as Node) && !isOnScrollbar && !(target as HTMLElement).closest(`${CONTROLS}, ${cells}`)
  );
};

export const useMarqueeSelection: typeof onPhones = ({ area, mark, isEnabled }, onHits) => {
  const [box, setBox] = useState<Box | null>(null);
  // Calls the newest `onHits` without being a dependency. Otherwise a new callback would rerun the
  // effect and break off the drag.
  const tell = useEffectEvent(onHits);
  useEffect(() => {
    const element = area.current as unknown as HTMLElement | null;
    if (!isEnabled || !element) return;
    let drag: AbortController | undefined;
    const begin = (down: PointerEvent) => {
      const cells = cellsOf(mark);
      const cell = element.querySelector<HTMLElement>(cells);
      // Without a cell there is no scroller either, so an empty list starts no box.
      const scroller = cell && findScroller(cell);
      if (down.pointerType !== 'mouse' || down.button !== 0 || !scroller || !isFree(down, scroller, cells)) return;
      drag = new AbortController();
      drawBox({ area: element, scroller, mark, down, onBox: setBox, onHits: (ids) => tell(ids) }, drag);
    };
    element.addEventListener('pointerdown', begin);
    return () => {
      element.removeEventListener('pointerdown', begin);
      // The drag listens on the window, so removing the listener of the area alone wouldn't end
      // it.
      drag?.abort();
    };
  }, [area, mark, isEnabled]);
  return box;
};
