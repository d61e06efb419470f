import type { ReactNode } from 'react';
import { View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';

type Props = {
  isFirst: boolean;
  /** The part's amount. */
  endText: ReactNode;
  /** A mark and a name. */
  children: ReactNode;
};

/** The row of one part of a sum. The amount wraps below the name where it would leave that too little room. */
export const PartRow = ({ isFirst, endText, children }: Props) => (
  <View
    className={mergeClasses(
      'flex-row flex-wrap items-center gap-x-3 py-1.5',
      !isFirst && 'border-outline-100 border-t',
    )}
  >
    <View className="shrink grow basis-32 flex-row items-center gap-2">{children}</View>
    <View className="ms-auto shrink-0">{endText}</View>
  </View>
);
