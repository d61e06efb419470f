import { keepNumbersWhole } from './keepNumbersWhole';
import type { PlainTextProps } from './PlainText';

/** Latin names in an Arabic list get their own direction, so that "…" replaces their end, not their beginning. */
const OWN_DIRECTION = '[text-align:-webkit-match-parent] [text-align:match-parent]';

const SEVERAL_LINES = '-mt-1 -mb-px min-w-0 max-w-full overflow-clip text-ellipsis pt-1 pb-px';
/**
 * Clips only horizontally, since vertical clipping would cut upper Arabic marks. And it is `clip`, not `hidden`, which
 * would make each text a scroll container: some hundred of them slow down every animation.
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
