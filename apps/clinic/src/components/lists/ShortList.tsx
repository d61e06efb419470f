import { Children, type ReactNode } from 'react';
import { View } from 'react-native';

/** Rows of which there are few: all are drawn, and screen readers count them. */
export const ShortList = ({ children }: { children: readonly ReactNode[] }) =>
  children.length > 0 && (
    <View role="list">
      {Children.map(children, (row) => (
        <View role="listitem">{row}</View>
      ))}
    </View>
  );
