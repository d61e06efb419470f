import { type ReactNode, useRef } from 'react';
import { useWindowDimensions, type View } from 'react-native';
import { useKeyboardState, useReanimatedKeyboardAnimation } from 'react-native-keyboard-controller';
import { useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { AnimatedView } from './animated';

/** The height of the keyboard on the screen; 0 while it is hidden. */
export const useKeyboardInset = () => useKeyboardState((state) => (state.isVisible ? state.height : 0));

/** Actions at the bottom of a screen that rise with the keyboard, by as much as it would cover of them. */
export function KeyboardAvoidingFooter({ children, className }: { children: ReactNode; className?: string }) {
  const footer = useRef<View>(null);
  const { height: offset } = useReanimatedKeyboardAnimation();
  const isOpen = useKeyboardInset() > 0;
  const { height: windowHeight } = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();
  const gap = useSharedValue(0);
  const style = useAnimatedStyle(() => ({ paddingBottom: Math.max(0, -offset.value - gap.value) }));
  return (
    <AnimatedView
      ref={footer}
      className={className}
      style={style}
      onLayout={() => {
        if (isOpen || offset.value !== 0) return;
        footer.current?.measureInWindow((_x, y, _width, height) => {
          gap.value = Math.max(0, windowHeight - bottom - (y + height));
        });
      }}
    >
      {children}
    </AnimatedView>
  );
}
