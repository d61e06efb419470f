/*
 * Draws the arc as one dash as long as the whole ring and animates how far it is shifted.
 */
import { useEffect } from 'react';
import Animated, { useAnimatedProps, useSharedValue, withTiming } from 'react-native-reanimated';
import { Circle } from 'react-native-svg';
import { type MovingArcProps, ringShape } from './ringShape';

const CHANGE_MS = 400;

const AnimatedCircle = Animated.createAnimatedComponent(Circle);

/** The filled part of a ring, within an `Svg`. It moves to each new length. */
export function MovingArc({ size, thickness, color, share }: MovingArcProps) {
  const { circle, length } = ringShape(size, thickness);
  // Starts at the first share, so the arc doesn't sweep in from empty when mounted.
  const shown = useSharedValue(share);
  useEffect(() => shown.set(withTiming(share, { duration: CHANGE_MS })), [shown, share]);
  // A share of 0.25 shifts the dash by 0.75 of the length, which leaves a quarter visible.
  const animatedProps = useAnimatedProps(() => ({ strokeDashoffset: length * (1 - shown.get()) }));
  return (
    <AnimatedCircle
      {...circle}
      animatedProps={animatedProps}
      stroke={color}
      strokeLinecap="round"
      strokeDasharray={[length, length]}
    />
  );
}
