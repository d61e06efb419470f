import type { PlainTextProps } from './PlainText';

/**
 * Without `overflow` of its own: for a browser each text that cuts itself off is a layer, and some hundred of them slow
 * down every animation.
 */
export const PlainText = ({ className, isSensitive, ...props }: PlainTextProps) => (
  <span className={`whitespace-nowrap ${className}`} data-sensitive={isSensitive} {...props} />
);
