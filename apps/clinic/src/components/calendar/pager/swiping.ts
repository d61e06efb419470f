/** After this time the animation of a turned page has ended. */
export const TURNED_MS = 500;

/** A released page is thrown as far as the finger would have moved in this time. */
const PROJECTION_S = 0.15;

const nextTo = (slot: number, position: number) => Math.min(slot + 1, Math.max(slot - 1, position));

/**
 * Converts a distance to the right into pages, which are counted in the order of time: later ones lie to the right of
 * the shown one, or to the left where people read from right to left.
 */
const pagesIn = (points: number, step: number, direction: 'ltr' | 'rtl') =>
  (direction === 'rtl' ? points : -points) / step;

type Swipe = { slot: number; step: number; direction: 'ltr' | 'rtl' };

/** The position of the pages under a finger; at most one page from the shown one. */
export const positionUnderFinger = ({ slot, step, direction }: Swipe, from: number, distance: number) =>
  nextTo(slot, from + pagesIn(distance, step, direction));

/** The page at which a released swipe comes to rest, and the speed of the pages until then. */
export const releasedAt = ({ slot, step, direction }: Swipe, position: number, velocity: number) => {
  const speed = pagesIn(velocity, step, direction);
  return { target: nextTo(slot, Math.round(position + speed * PROJECTION_S)), speed };
};
