import { keepNumbersWhole } from './keepNumbersWhole';
import type { PlainTextProps } from './PlainText';

/**
 * `dir="auto"` gives a Latin name its own direction, so that "…" replaces its end, not its beginning. This keeps it on
 * the side where the Arabic names of its list begin.
 */
const ALIGNED_AS_PARENT = '[text-align:-webkit-match-parent] [text-align:match-parent]';

/** What follows the last line has to be clipped vertically. The padding leaves room for Arabic marks. */
const SEVERAL_LINES = '-mt-1 -mb-px min-w-0 max-w-full overflow-clip text-ellipsis pt-1 pb-px';
/**
 * One line is clipped only horizontally, since vertical clipping would cut upper Arabic marks. And it is always `clip`,
 * not `hidden`, which would make each text a scroll container: some hundred of them slow down every animation.
 */
const CUT = {
  1: 'min-w-0 max-w-full overflow-x-clip text-ellipsis whitespace-nowrap',
  2: `${SEVERAL_LINES} line-clamp-2`,
  3: `${SEVERAL_LINES} line-clamp-3`,
};

export const PlainText = ({ className, isSensitive, lines, children, ...props }: PlainTextProps) => (
  <span
    className={`${lines ? `${CUT[lines]} ${ALIGNED_AS_PARENT}` : 'whitespace-nowrap'} ${className}`}
    dir={lines && 'auto'}
    data-sensitive={isSensitive}
    {...props}
  >
    {typeof children === 'string' ? keepNumbersWhole(children) : children}
  </span>
);
