import type { PlainImageProps } from './PlainImage';

const fits = { cover: 'object-cover', contain: 'object-contain' };

/** Unlike React Native's `Image`, it shows the last picture while the next one is loading. */
export const PlainImage = ({ uri, resizeMode = 'cover', className, testID, onLoad, onError }: PlainImageProps) => (
  <img
    src={uri}
    alt=""
    draggable={false}
    className={`${fits[resizeMode]} ${className}`}
    data-testid={testID}
    onLoad={onLoad && (({ currentTarget }) => onLoad(currentTarget.naturalWidth, currentTarget.naturalHeight))}
    onError={onError}
  />
);
