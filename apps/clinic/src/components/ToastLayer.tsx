import type { ReactNode } from 'react';
import { View } from 'react-native';

/** What lies over a screen, and over a layer that is a window of its own. */
export const ToastLayer = ({ children }: { children: ReactNode }) => (
  <View pointerEvents="box-none" className="absolute inset-0">
    {children}
  </View>
);
