import { Children, type ReactNode } from 'react';
import { View } from 'react-native';
import { ListRow } from './ListRow';

/** Rows of which there are few: all are drawn, and screen readers count them. */
export const ShortList = ({ className, children }: { className?: string; children: readonly ReactNode[] }) =>
  children.length > 0 && (
    <View role="list" className={className}>
      {Children.map(children, (row) => (
        <ListRow>{row}</ListRow>
      ))}
    </View>
  );
