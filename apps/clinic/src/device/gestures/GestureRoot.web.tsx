import type { ReactNode } from 'react';
import { View } from 'react-native';

/** A browser's gestures need no common root. */
export const GestureRoot = ({ children }: { children: ReactNode }) => <View style={{ flex: 1 }}>{children}</View>;
