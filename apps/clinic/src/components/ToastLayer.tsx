import type { ReactNode } from 'react';
import { View } from 'react-native';

type Props = {
  /** Called with what gives the keyboard back to where it was, before a toast goes. */
  children: (leave: () => void) => ReactNode;
};

const leave = () => undefined;

/** What lies over a screen, and over a layer that is a window of its own. */
export const ToastLayer = ({ children }: Props) => (
  <View pointerEvents="box-none" className="absolute inset-0">
    {children(leave)}
  </View>
);
