import type { ReactNode } from 'react';
import { View } from 'react-native';

/** The stack hears of every pointer that goes down on its rows: this tells it where one may drag them. */
const mark = { dataSet: { dragHandle: true } };

/** What a row is dragged by. */
export const HandleGesture = ({ children }: { children: ReactNode }) => (
  <View {...mark} className="cursor-move touch-none select-none self-stretch">
    {children}
  </View>
);
