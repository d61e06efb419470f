import type { ReactNode } from 'react';
import { View } from 'react-native';
import { dayPercent } from '../cells';
import type { ShownRows } from './shownRows';

type Props = {
  rows: ShownRows;
  /** Out of sight, and not laid out. */
  isHidden?: boolean;
  children: ReactNode;
};

/** From midnight to midnight, whichever hours of it are shown: what lies in it is placed in parts of the day. */
export const WholeDay = ({ rows: { first, last, numRows }, isHidden, children }: Props) => {
  const shown = last - first;
  return (
    <View
      className={`absolute start-0 end-0 ${isHidden ? 'hidden' : ''}`}
      style={{ top: dayPercent(-first, shown), height: dayPercent(numRows, shown) }}
    >
      {children}
    </View>
  );
};
