import type { ViewProps } from 'react-native';
import { useAnimatedStyle } from 'react-native-reanimated';
import { AnimatedView } from '../animated';
import type { Motion } from './motion';
import type { MovingNumber } from './movingNumber';

type Props = Omit<ViewProps, 'style'> & {
  by: MovingNumber;
  and?: MovingNumber;
  /** Called for every frame on the UI thread: it must be a worklet. */
  motion: (by: number, and: number) => Motion;
};

/** A box that follows one or two moving numbers. */
export function Moving({ by, and = by, motion, ...props }: Props) {
  const style = useAnimatedStyle(() => {
    const { opacity = 1, x = 0, y = 0, scaleX = 1, scaleY = 1, height } = motion(by.get(), and.get());
    const transform = [{ translateX: x }, { translateY: y }, { scaleX }, { scaleY }];
    return height === undefined ? { opacity, transform } : { opacity, transform, height };
  });
  return <AnimatedView {...props} style={style} />;
}
