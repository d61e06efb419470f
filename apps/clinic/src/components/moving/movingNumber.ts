import { Easing, type SharedValue, useSharedValue, withSpring, withTiming } from 'react-native-reanimated';
import { GLIDE_MS, SETTLE_SPRING } from './motion';

/**
 * A number that may change with every frame (an animated value): components that follow it move without being rendered.
 */
export type MovingNumber = Pick<SharedValue<number>, 'get' | 'set'>;

export const useMovingNumber = (initial: number): MovingNumber => useSharedValue(initial);

const easing = Easing.bezier(0.2, 0, 0, 1);

/** Animates a number to a target. Setting the number stops the animation. */
export const glideTo = (number: MovingNumber, target: number) => {
  'worklet';
  number.set(withTiming(target, { duration: GLIDE_MS, easing }));
};

/** Animates a number after a finger was lifted: it begins with the finger's speed per second, and never overshoots. */
export const settleAt = (number: MovingNumber, target: number, speed = 0) =>
  number.set(withSpring(target, { ...SETTLE_SPRING, velocity: speed }));
