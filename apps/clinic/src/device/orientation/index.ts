import { lockAsync, OrientationLock } from 'expo-screen-orientation';

export type Orientation = 'portrait' | 'any';

/** Keeps the screen upright, either way up, or lets it turn. */
export const lockOrientation = (orientation: Orientation): Promise<void> =>
  lockAsync(orientation === 'portrait' ? OrientationLock.PORTRAIT : OrientationLock.ALL);
