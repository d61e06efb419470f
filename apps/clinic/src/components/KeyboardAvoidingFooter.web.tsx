import type { ReactNode } from 'react';
import { View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { useKeyboardRoom } from './layers/useKeyboardRoom';

/** Actions at the bottom of a page that rise with a phone's keyboard. */
export function KeyboardAvoidingFooter({ children, className }: { children: ReactNode; className?: string }) {
  useKeyboardRoom(true);
  return <View className={mergeClasses('mb-[var(--keyboard,0px)]', className)}>{children}</View>;
}
