import type { ReactNode } from 'react';
import { View } from 'react-native';

/**
 * The widths of the first three columns: the work with its patient, the date, and the status. The others hold amounts.
 */
const WIDTHS = ['flex-[2.2]', 'flex-[1.1]', 'flex-[1.6]'];

type Props = {
  /** In the order of the columns, what is left to pay last. */
  cells: readonly ReactNode[];
};

/** A line of an account's table. The head and all rows use it, so that their columns align. */
export const AccountTableLine = ({ cells }: Props) => (
  <View pointerEvents="box-none" className="min-w-0 flex-1 flex-row items-center gap-3">
    {cells.map((cell, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: a column is its place
      <View key={index} pointerEvents="box-none" className={`min-w-0 items-start ${WIDTHS[index] ?? 'flex-[1.2]'}`}>
        {cell}
      </View>
    ))}
  </View>
);
