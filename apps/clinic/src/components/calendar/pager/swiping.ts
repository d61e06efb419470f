/** The speed of a finger counts as if it had gone on for so long. */
const PROJECTION_S = 0.15;

const nextTo = (slot: number, position: number) => Math.min(slot + 1, Math.max(slot - 1, position));

/** Pages are counted in the order of time: to the right come the former ones, or where one reads from there, the later ones. */
const pagesIn = (points: number, step: number, direction: 'ltr' | 'rtl') =>
  (direction === 'rtl' ? points : -points) / step;

type Swipe = { slot: number; step: number; direction: 'ltr' | 'rtl' };

/** Where the pages stand while a finger draws them; never further than one page from the shown one. */
export const positionUnderFinger = ({ slot, step, direction }: Swipe, from: number, distance: number) =>
  nextTo(slot, from + pagesIn(distance, step, direction));

/** The page at which they come to rest, and their speed until then. */
export const releasedAt = ({ slot, step, direction }: Swipe, position: number, velocity: number) => {
  const speed = pagesIn(velocity, step, direction);
  return { target: nextTo(slot, Math.round(position + speed * PROJECTION_S)), speed };
};
