/*
 * Renders the box and leaves all input to `listenToZoom`, which is attached to the DOM element
 * once mounted and writes straight into `numbers`. React renders only for the cursor and touch
 * classes, which depend on `isZoomed`.
 */
import { useEffect, useEffectEvent, useRef } from 'react';
import { View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { listenToZoom } from './listenToZoom';
import type { ZoomInputProps } from './ZoomInput';

/** The box of a picture that fingers, mouse and trackpad zoom and move. */
export function ZoomInput({ numbers, isZoomed, onZoomed, onPageDrag, ...props }: ZoomInputProps) {
  const box = useRef<View>(null);
  // The effect events call the latest callbacks, so new callback props don't detach the listeners,
  // which would lose a gesture in progress.
  const tellZoom = useEffectEvent(onZoomed);
  const dragPage = useEffectEvent((...drag: Parameters<NonNullable<typeof onPageDrag>>) => onPageDrag?.(...drag));
  useEffect(
    () =>
      listenToZoom(box.current as unknown as HTMLElement, numbers, {
        onZoomed: (isNowZoomed) => tellZoom(isNowZoomed),
        onPageDrag: (...drag) => dragPage(...drag),
      }),
    [numbers],
  );
  return (
    <View
      ref={box}
      {...props}
      className={mergeClasses(
        'h-full w-full select-none overflow-hidden',
        isZoomed ? 'cursor-grab touch-none active:cursor-grabbing' : 'touch-pan-x',
      )}
      onLayout={({ nativeEvent: { layout } }) => {
        // The limits of movement are computed from these sizes.
        numbers.w.set(layout.width);
        numbers.h.set(layout.height);
      }}
    />
  );
}
