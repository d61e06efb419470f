/*
 * Lays a picture, and its detailed version once there is one, inside two moving boxes. `useZoom`
 * owns the shared numbers: `ZoomInput` gets them for its input, and the boxes follow them. Whether
 * the picture is zoomed is ordinary state, which is passed on to the parent.
 */
import { useEffect, useEffectEvent } from 'react';
import { Moving } from '#/components/moving/Moving';
import type { Motion } from '#/components/moving/motion';
import { PlainImage } from '#/components/plain/PlainImage';
import { SensitiveMedia } from '#/components/sensitive/SensitiveText';
import type { ZoomableImageProps } from './ViewerProps';
import { useZoom } from './zoom/useZoom';
import { ZoomInput } from './zoom/ZoomInput';

/**
 * The directive lets this run on the UI thread, so the picture can follow a finger without a
 * render.
 */
const shift = (x: number, y: number): Motion => {
  'worklet';
  return { x, y };
};
const grow = (scale: number): Motion => {
  'worklet';
  return { scaleX: scale, scaleY: scale };
};

/**
 * A picture that can be zoomed and moved by fingers, mouse and trackpad; in the gallery, also by its buttons and keys.
 * It is shown whole at first.
 */
export function ZoomableImage({ uri, fullUri, active, onPageDrag, testID, ...listeners }: ZoomableImageProps) {
  const { onLoad, onError, onFullDrawn, onZoomed } = listeners;
  const { numbers, isZoomed, setIsZoomed } = useZoom(active);
  // Reads the latest `onZoomed` without being a dependency, so a parent that passes a new function
  // on each render doesn't set off the effect. The first call comes on mount.
  const tellZoom = useEffectEvent(onZoomed);
  useEffect(() => tellZoom(isZoomed), [isZoomed]);
  // The shift is outside the scaling, so it isn't multiplied by it: an `x` of 30 moves the picture
  // by 30 at any scale.
  return (
    <ZoomInput numbers={numbers} isZoomed={isZoomed} onZoomed={setIsZoomed} onPageDrag={onPageDrag} testID={testID}>
      <Moving by={numbers.x} and={numbers.y} motion={shift} className="h-full w-full">
        <Moving by={numbers.s} motion={grow} className="h-full w-full">
          <SensitiveMedia>
            <PlainImage
              uri={uri}
              resizeMode="contain"
              className="h-full w-full"
              onLoad={(width, height) => {
                // The natural size is taken from the first picture alone. The detailed one fills
                // the same box and leaves these numbers as they are.
                numbers.natW.set(width);
                numbers.natH.set(height);
                onLoad?.();
              }}
              onError={onError}
            />
            {fullUri && (
              <PlainImage
                uri={fullUri}
                isDetailed
                resizeMode="contain"
                className="absolute h-full w-full"
                onLoad={() => onFullDrawn(true)}
                onError={() => onFullDrawn(false)}
              />
            )}
          </SensitiveMedia>
        </Moving>
      </Moving>
    </ZoomInput>
  );
}
