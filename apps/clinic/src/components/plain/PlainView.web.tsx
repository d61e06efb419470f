import type { PlainViewProps } from './PlainView';

/** Browsers draw their own boxes in half the time that those of React Native take. */
export const PlainView = ({ className, testID, ...props }: PlainViewProps) => (
  <div className={`plain-view ${className}`} data-testid={testID} {...props} />
);
