import type { ReactNode } from 'react';
import { View } from 'react-native';
import { dayPercent } from '../cells';
import type { ShownRows } from './shownRows';

type Props = {
  rows: ShownRows;
  /** Hides the content with `display: none`, so that it isn't laid out. */
  isHidden?: boolean;
  children: ReactNode;
};

/** A box that spans the whole day, whichever hours are shown, so that its content can be placed in per cent of it. */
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
