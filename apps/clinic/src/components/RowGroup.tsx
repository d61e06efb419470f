import { Children, type ReactNode } from 'react';
import { View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { Text } from './Text';

type Props = {
  title: string;
  /** Small buttons for the whole group, at the end of its heading. */
  actions?: ReactNode;
  testID?: string;
  children: ReactNode;
};

/** A box with a few related facts or links under a heading. Lists of records have no box. */
export const RowGroup = ({ title, actions, testID, children }: Props) => (
  <View
    role="group"
    aria-label={title}
    testID={testID}
    className="overflow-hidden rounded-lg border border-outline-200 bg-background-0"
  >
    <View className="flex-row flex-wrap items-center justify-between gap-x-4 bg-background-100 px-4">
      <Text role="heading" className="py-2 font-semibold text-xs">
        {title}
      </Text>
      {actions && <View className="flex-row flex-wrap items-center gap-2 py-1">{actions}</View>}
    </View>
    {Children.toArray(children).map((row, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: rows stay where they are
      <View key={index} className={mergeClasses(index > 0 && 'border-outline-100 border-t')}>
        {row}
      </View>
    ))}
  </View>
);
