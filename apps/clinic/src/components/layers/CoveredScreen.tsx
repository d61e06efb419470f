import { useIsFocused } from 'expo-router';
import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { View } from 'react-native';

/** Wraps a screen that stays visible beneath another one: then neither the keyboard nor screen readers reach it. */
export function CoveredScreen({ children }: { children: ReactNode }) {
  const screen = useRef<View>(null);
  const isCovered = !useIsFocused();
  useLayoutEffect(() => {
    const element = screen.current as Partial<HTMLElement> | null;
    element?.toggleAttribute?.('inert', isCovered);
  }, [isCovered]);
  return (
    <View ref={screen} aria-hidden={isCovered} className="flex-1">
      {children}
    </View>
  );
}
