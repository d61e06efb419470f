import { type ReactNode, useEffect } from 'react';
import {
  Easing,
  useAnimatedStyle,
  useReducedMotion,
  useSharedValue,
  withRepeat,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { AnimatedView } from '../animated';

const STEP = { duration: 1000, easing: Easing.inOut(Easing.ease) };

const usePulse = (times: number) => {
  const isStill = useReducedMotion();
  const pulse = useSharedValue(0);
  useEffect(() => {
    if (!isStill) pulse.set(withRepeat(withSequence(withTiming(1, STEP), withTiming(0, STEP)), times));
  }, [isStill, pulse, times]);
  return useAnimatedStyle(() => ({ opacity: pulse.get() }));
};

/** Fades in and out once, which draws the eye to the button. */
export const useMountPulse = () => usePulse(1);
export const useLoadingPulse = () => usePulse(-1);

type Props = { isLoading: boolean; children: ReactNode };

/** Fades its content in and out: once when it is first shown, and for as long as something is loading. */
export function Glow({ isLoading, children }: Props) {
  const mountPulse = useMountPulse();
  const loadingPulse = useLoadingPulse();
  return (
    <AnimatedView className="absolute inset-0" style={isLoading ? loadingPulse : mountPulse}>
      {children}
    </AnimatedView>
  );
}
