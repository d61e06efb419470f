import { Easing, type SharedValue, useSharedValue, withSpring, withTiming } from 'react-native-reanimated';
import { GLIDE_MS, SETTLE_SPRING } from './motion';

/**
 * A number that may change with every frame (an animated value): components that follow it move without being rendered.
 */
export type MovingNumber = Pick<SharedValue<number>, 'get' | 'set'>;

export const useMovingNumber = (initial: number): MovingNumber => useSharedValue(initial);

const easing = Easing.bezier(0.2, 0, 0, 1);

/** Whoever sets the number meanwhile stops it. */
export const glideTo = (number: MovingNumber, target: number) => {
  'worklet';
  number.set(withTiming(target, { duration: GLIDE_MS, easing }));
};

/** The same for what a finger let go: it goes on at that speed, counted by the second, and never beyond the target. */
export const settleAt = (number: MovingNumber, target: number, speed = 0) =>
  number.set(withSpring(target, { ...SETTLE_SPRING, velocity: speed }));
