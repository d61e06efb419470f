import type { ReactNode } from 'react';
import { View } from 'react-native';

/** The page behind a state that replaces the whole clinic. */
export const ShellBackdrop = ({ children }: { children: ReactNode }) => (
  <View className="flex-1 items-center justify-center bg-background-0 px-6">{children}</View>
);
