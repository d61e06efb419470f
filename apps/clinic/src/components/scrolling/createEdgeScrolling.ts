/** How near to the upper or lower edge a drag begins to scroll; in points. */
const ZONE = 48;
const DELAY_MS = 250;
/** Points a second, at the border of the zone and at the edge itself. */
const SLOWEST = 80;
const FASTEST = 600;
/** After a standstill nothing must jump. */
const LONGEST_FRAME_MS = 32;

/** Negative above: how deep a pointer is in one of the zones, from 0 to 1. */
const depthAt = (y: number, viewportHeight: number) => {
  const zone = Math.min(ZONE, viewportHeight / 4);
  if (y <= zone) return Math.max(-1, (y - zone) / zone);
  return y >= viewportHeight - zone ? Math.min(1, (y - viewportHeight + zone) / zone) : 0;
};

type Scroll = { viewportHeight: number; scrollY: number; contentHeight: number };

/** For one drag: tells at each frame how far what lies beneath is to be scrolled, or null where it stays. */
export const createEdgeScrolling = () => {
  let enteredAt: number | null = null;
  let formerFrame = 0;
  /** With its fraction, which browsers drop. */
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
