import type { ReactNode } from 'react';
import { View } from 'react-native';

/** Choices of the settings that belong together. */
export const SettingsCard = ({ children }: { children: ReactNode }) => (
  <View className="gap-5 rounded-lg border border-outline-200 p-4">{children}</View>
);
