import { keepNumbersWhole } from './keepNumbersWhole';
import type { PlainTextProps } from './PlainText';

/** Names in other letters are read from their own side: dots stand after what is cut off, and not for its beginning. */
const OWN_DIRECTION = '[text-align:-webkit-match-parent] [text-align:match-parent]';

const SEVERAL_LINES = '-mt-1 -mb-px min-w-0 max-w-full overflow-clip text-ellipsis pt-1 pb-px';
/**
 * Only across: what is cut off from above loses its upper marks. And clipped, not hidden: for a browser each text that
 * hides a part of itself can be scrolled, and some hundred of them slow down every animation.
 */
const CUT = {
  1: 'min-w-0 max-w-full overflow-x-clip text-ellipsis whitespace-nowrap',
  2: `${SEVERAL_LINES} line-clamp-2`,
  3: `${SEVERAL_LINES} line-clamp-3`,
};

export const PlainText = ({ className, isSensitive, lines, children, ...props }: PlainTextProps) => (
  <span
    className={`${lines ? `${CUT[lines]} ${OWN_DIRECTION}` : 'whitespace-nowrap'} ${className}`}
    dir={lines && 'auto'}
    data-sensitive={isSensitive}
    {...props}
  >
    {typeof children === 'string' ? keepNumbersWhole(children) : children}
  </span>
);
