import { Children, type ReactNode } from 'react';
import { View } from 'react-native';
import { ListRow } from './ListRow';

/** A list of few rows, which are all rendered. */
export const ShortList = ({ className, children }: { className?: string; children: readonly ReactNode[] }) =>
  children.length > 0 && (
    <View role="list" className={className}>
      {Children.map(children, (row) => (
        <ListRow>{row}</ListRow>
      ))}
    </View>
  );
