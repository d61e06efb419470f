/** The distance from the upper or lower edge, in points, at which a drag begins to scroll. */
const ZONE = 48;
const DELAY_MS = 250;
/** Speeds in points per second: at the border of the zone, and at the edge itself. */
const SLOWEST = 80;
const FASTEST = 600;
/** Limits the step after a slow frame, so that nothing jumps. */
const LONGEST_FRAME_MS = 32;

/** How deep a pointer is in one of the zones: down to -1 in the upper one, up to 1 in the lower one. */
const depthAt = (y: number, viewportHeight: number) => {
  const zone = Math.min(ZONE, viewportHeight / 4);
  if (y <= zone) return Math.max(-1, (y - zone) / zone);
  return y >= viewportHeight - zone ? Math.min(1, (y - viewportHeight + zone) / zone) : 0;
};

type Scroll = { viewportHeight: number; scrollY: number; contentHeight: number };

/** For one drag: returns a function that gives each frame's new scroll position, or null where that stays. */
export const createEdgeScrolling = () => {
  let enteredAt: number | null = null;
  let formerFrame = 0;
  /** The scroll position with its fraction, which browsers drop. */
  let scrolledTo = 0;
  return (y: number, { viewportHeight, scrollY, contentHeight }: Scroll, now: number): number | null => {
    const frame = Math.min(now - formerFrame, LONGEST_FRAME_MS);
    formerFrame = now;
    const depth = depthAt(y, viewportHeight);
    if (depth === 0) {
      enteredAt = null;
      return null;
    }
    enteredAt ??= now;
    if (now - enteredAt < DELAY_MS) {
      scrolledTo = scrollY;
      return null;
    }
    const furthest = Math.max(0, contentHeight - viewportHeight);
    const speed = SLOWEST + (FASTEST - SLOWEST) * Math.abs(depth);
    scrolledTo = Math.min(Math.max(0, scrolledTo + (Math.sign(depth) * speed * frame) / 1000), furthest);
    return scrolledTo === scrollY ? null : scrolledTo;
  };
};
