import type { PlainTextProps } from './PlainText';

/** A text that cuts itself off is a layer of its own to a browser: some hundred of them slow down every movement. */
export const PlainText = ({ className, isSensitive, ...props }: PlainTextProps) => (
  <span className={`whitespace-nowrap ${className}`} data-sensitive={isSensitive} {...props} />
);
