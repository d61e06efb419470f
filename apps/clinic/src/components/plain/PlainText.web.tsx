import type { PlainTextProps } from './PlainText';

/**
 * Only across: what is cut off from above loses its upper marks. And clipped, not hidden: for a browser each text that
 * hides a part of itself can be scrolled, and some hundred of them slow down every animation.
 */
const CUT = {
  1: 'min-w-0 max-w-full overflow-x-clip text-ellipsis whitespace-nowrap',
  2: '-mt-1 line-clamp-2 min-w-0 max-w-full overflow-clip text-ellipsis pt-1',
};

export const PlainText = ({ className, isSensitive, lines, ...props }: PlainTextProps) => (
  <span
    className={`${lines ? CUT[lines] : 'whitespace-nowrap'} ${className}`}
    data-sensitive={isSensitive}
    {...props}
  />
);
