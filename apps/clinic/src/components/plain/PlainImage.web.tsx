import type { PlainImageProps } from './PlainImage';

/** Unlike React Native's, it keeps the last picture in sight while the next one is loaded. */
export const PlainImage = ({ uri, className, testID }: PlainImageProps) => (
  <img src={uri} alt="" draggable={false} className={`object-cover ${className}`} data-testid={testID} />
);
