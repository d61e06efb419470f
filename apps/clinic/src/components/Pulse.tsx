import { type ReactNode, useEffect } from 'react';
import {
  useAnimatedStyle,
  useReducedMotion,
  useSharedValue,
  withRepeat,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { AnimatedView } from './animated';

/** Draws attention to something small when it is first shown. Give it another `key` to do so again. */
export function Pulse({ children }: { children: ReactNode }) {
  const isStill = useReducedMotion();
  const scale = useSharedValue(1);
  useEffect(() => {
    if (isStill) return;
    scale.set(withRepeat(withSequence(withTiming(1.45, { duration: 140 }), withTiming(1, { duration: 220 })), 2));
  }, [isStill, scale]);
  const style = useAnimatedStyle(() => ({ transform: [{ scale: scale.get() }] }));
  return <AnimatedView style={style}>{children}</AnimatedView>;
}
