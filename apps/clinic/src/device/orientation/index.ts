import { lockAsync, OrientationLock } from 'expo-screen-orientation';
import { Platform } from 'react-native';

export type Orientation = 'portrait' | 'any';

const locks = {
  // An iPhone refuses to stand on its head, and would then turn on its side, too.
  portrait: Platform.OS === 'ios' ? OrientationLock.PORTRAIT_UP : OrientationLock.PORTRAIT,
  // As the device's owner has it: "ALL" turns an Android tablet that was told to stay, and some iPads refuse it.
  any: OrientationLock.DEFAULT,
};

/** Keeps the screen upright, or lets it turn. */
export const lockOrientation = (orientation: Orientation): Promise<void> => lockAsync(locks[orientation]);
