import type { PointerEvent } from 'react-native';

/**
 * Props of a pressable that call `read` as soon as a press begins, to prefetch the data of what it opens. In browsers
 * `onPressIn` comes a little late, since a finger may be about to scroll. A mouse isn't, so its `pointerdown` counts.
 *
 *     <Pressable {...aimProps(read)} onPress={open} />
 */
export const aimProps = (read: (() => void) | undefined) => ({
  onPressIn: () => read?.(),
  onPointerDown: ({ nativeEvent }: PointerEvent) => {
    if (nativeEvent.pointerType === 'mouse') read?.();
  },
});
