import { Easing, type SharedValue, useSharedValue, withTiming } from 'react-native-reanimated';
import { GLIDE_MS } from './motion';

/** A number that may change with every frame: what follows it moves without being drawn anew. */
export type MovingNumber = Pick<SharedValue<number>, 'get' | 'set'>;

export const useMovingNumber = (initial: number): MovingNumber => useSharedValue(initial);

const easing = Easing.bezier(0.2, 0, 0, 1);

/** Whoever sets the number meanwhile stops it. */
export const glideTo = (number: MovingNumber, target: number) =>
  number.set(withTiming(target, { duration: GLIDE_MS, easing }));
