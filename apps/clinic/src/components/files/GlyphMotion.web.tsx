import { View } from 'react-native';
import type { GlyphMotionProps } from './GlyphMotion.types';

const looks = { rise: 'animate-send motion-reduce:animate-wait', pulse: 'animate-wait', none: '' };

/** Moves a small icon, to say that something is going on. */
export const GlyphMotion = ({ motion, children }: GlyphMotionProps) => (
  <View className={looks[motion]}>{children}</View>
);
