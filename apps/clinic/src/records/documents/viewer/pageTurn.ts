/** Of the page's width. */
const FAR = 0.25;
/** In points a second. */
const FAST = 500;

/** By how many pages a drag turns: it must have gone far, or fast. To the right it leads on, where that is read first. */
export const pageTurn = (translationX: number, velocityX: number, width: number, isRtl: boolean): 1 | 0 | -1 => {
  const sign = isRtl ? 1 : -1;
  const [distance, speed] = [sign * translationX, sign * velocityX];
  if (distance > width * FAR || speed > FAST) return 1;
  return distance < -width * FAR || speed < -FAST ? -1 : 0;
};
