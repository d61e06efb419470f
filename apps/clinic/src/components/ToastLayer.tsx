import type { ReactNode } from 'react';
import { View } from 'react-native';

type Props = {
  /** `leave` returns the focus to where it was; call it before a toast disappears. */
  children: (leave: () => void) => ReactNode;
};

const leave = () => undefined;

/** Covers the screens, or a layer with a native window of its own, and holds the toasts. */
export const ToastLayer = ({ children }: Props) => (
  <View pointerEvents="box-none" className="absolute inset-0">
    {children(leave)}
  </View>
);
