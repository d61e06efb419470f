import { type ReactNode, useSyncExternalStore } from 'react';
import { View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { coveredByKeyboard, useKeyboardRoom } from './layers/useKeyboardRoom';

const followKeyboard = (onChange: () => void) => {
  window.visualViewport?.addEventListener('resize', onChange);
  return () => window.visualViewport?.removeEventListener('resize', onChange);
};

/** The height of the keyboard on the screen; 0 while it is hidden. */
export const useKeyboardInset = () => useSyncExternalStore(followKeyboard, coveredByKeyboard);

/** Actions at the bottom of a page that rise with a phone's keyboard. */
export function KeyboardAvoidingFooter({ children, className }: { children: ReactNode; className?: string }) {
  useKeyboardRoom(true);
  return <View className={mergeClasses('mb-[var(--keyboard,0px)]', className)}>{children}</View>;
}
