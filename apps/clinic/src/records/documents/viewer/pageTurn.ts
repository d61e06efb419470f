/** A share of the page's width. */
const FAR = 0.25;
/** In points a second. */
const FAST = 500;

/**
 * How many pages a drag turns: one if it went far or fast enough, else none. In right-to-left languages, a drag to the
 * right turns to the next page.
 */
export const pageTurn = (translationX: number, velocityX: number, width: number, isRtl: boolean): 1 | 0 | -1 => {
  const sign = isRtl ? 1 : -1;
  const [distance, speed] = [sign * translationX, sign * velocityX];
  if (distance > width * FAR || speed > FAST) return 1;
  return distance < -width * FAR || speed < -FAST ? -1 : 0;
};
