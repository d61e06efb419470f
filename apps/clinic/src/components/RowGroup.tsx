import { Children, type ReactNode } from 'react';
import { View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { Text } from './Text';

/** A few facts or links that belong together, under their heading. Lists of records have bands and no box. */
export const RowGroup = ({ title, children }: { title: string; children: ReactNode }) => (
  <View
    role="group"
    aria-label={title}
    className="overflow-hidden rounded-lg border border-outline-200 bg-background-0"
  >
    <Text role="heading" className="bg-background-100 px-4 py-2 font-semibold text-xs">
      {title}
    </Text>
    {Children.toArray(children).map((row, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: rows stay where they are
      <View key={index} className={mergeClasses(index > 0 && 'border-outline-100 border-t')}>
        {row}
      </View>
    ))}
  </View>
);
