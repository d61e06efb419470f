import type { ReactNode } from 'react';
import { View } from 'react-native';

/** Marks the handle for the stack, which listens to the pointers on all of its rows. */
const mark = { dataSet: { dragHandle: true } };

/** The part by which a row is dragged. */
export const HandleGesture = ({ children }: { children: ReactNode }) => (
  <View {...mark} className="cursor-move touch-none select-none self-stretch">
    {children}
  </View>
);
