/*
 * Wraps components once, at module level, so that they accept Reanimated's animated styles.
 * Wrapping during a render would create a new component type each time and remount its content.
 */
import { Pressable, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { SensitiveText } from './sensitive/SensitiveText';
import { Text } from './Text';

// The kit's pieces, for styles that move.
export const AnimatedView = Animated.createAnimatedComponent(View);
export const AnimatedPressable = Animated.createAnimatedComponent(Pressable);
export const AnimatedText = Animated.createAnimatedComponent(Text);
export const AnimatedSensitiveText = Animated.createAnimatedComponent(SensitiveText);
