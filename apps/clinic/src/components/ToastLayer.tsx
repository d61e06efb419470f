import type { ReactNode } from 'react';
import { View } from 'react-native';

type Props = {
  /** `leave` returns the focus to where it was; call it before a toast disappears. */
  children: (leave: () => void) => ReactNode;
};

const leave = () => undefined;

/** What lies over a screen, and over a layer that is a window of its own. */
export const ToastLayer = ({ children }: Props) => (
  <View pointerEvents="box-none" className="absolute inset-0">
    {children(leave)}
  </View>
);
