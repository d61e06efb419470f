import { useEffect } from 'react';
import {
  cancelAnimation,
  Easing,
  ReduceMotion,
  useAnimatedStyle,
  useReducedMotion,
  useSharedValue,
  withDelay,
  withRepeat,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { AnimatedView } from '../animated';
import type { GlyphMotionProps } from './GlyphMotion.types';

/** The distance at which the icon is out of sight, below or above its place. */
const AWAY = 16;

// Reanimated would stop the pulse with reduced motion, for which it is meant.
const reduceMotion = ReduceMotion.Never;
const ever = (...steps: number[]) =>
  withRepeat(withSequence(reduceMotion, ...steps), -1, false, undefined, reduceMotion);

const rise = () =>
  ever(
    withTiming(0, { duration: 450, easing: Easing.out(Easing.cubic), reduceMotion }),
    withDelay(350, withTiming(-AWAY, { duration: 350, easing: Easing.in(Easing.cubic), reduceMotion }), reduceMotion),
    withTiming(AWAY, { duration: 0, reduceMotion }),
  );

const STEP = { duration: 700, easing: Easing.inOut(Easing.ease), reduceMotion };
const pulse = () => ever(withTiming(0.3, STEP), withTiming(1, STEP));

/** Moves a small icon, to say that something is going on. */
export function GlyphMotion({ motion, children }: GlyphMotionProps) {
  const isStill = useReducedMotion();
  const shown = motion === 'rise' && isStill ? 'pulse' : motion;
  const y = useSharedValue(0);
  const opacity = useSharedValue(1);
  useEffect(() => {
    y.set(shown === 'rise' ? AWAY : 0);
    opacity.set(1);
    if (shown === 'rise') y.set(rise());
    if (shown === 'pulse') opacity.set(pulse());
    return () => {
      cancelAnimation(y);
      cancelAnimation(opacity);
    };
  }, [shown, y, opacity]);
  const style = useAnimatedStyle(() => ({ opacity: opacity.get(), transform: [{ translateY: y.get() }] }));
  return <AnimatedView style={style}>{children}</AnimatedView>;
}
