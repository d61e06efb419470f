import type { PointerEvent } from 'react-native';

/**
 * For something that is pressed: tells as early as can be that a press has begun, so that what it leads to is read
 * meanwhile. In browsers `onPressIn` comes a little later, since a finger may be about to scroll. A mouse is not.
 *
 *     <Pressable {...aimProps(read)} onPress={open} />
 */
export const aimProps = (read: (() => void) | undefined) => ({
  onPressIn: () => read?.(),
  onPointerDown: ({ nativeEvent }: PointerEvent) => {
    if (nativeEvent.pointerType === 'mouse') read?.();
  },
});
