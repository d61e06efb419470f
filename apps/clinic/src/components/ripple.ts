import type { PressableProps } from 'react-native';

/** The answer to a touch on Android, within the edges of what was touched. */
export const ripple = (color: string): NonNullable<PressableProps['android_ripple']> => ({ color, borderless: false });
