import type { ReactNode } from 'react';
import { View } from 'react-native';

/** Draws attention to something small when it is first shown. Give it another `key` to do so again. */
export const Pulse = ({ children }: { children: ReactNode }) => (
  <View className="animate-pulse-twice motion-reduce:animate-none">{children}</View>
);
