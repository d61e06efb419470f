import type { PressableProps } from 'react-native';

/** Android's ripple after a touch, clipped to the element. */
export const ripple = (color: string): NonNullable<PressableProps['android_ripple']> => ({ color, borderless: false });
