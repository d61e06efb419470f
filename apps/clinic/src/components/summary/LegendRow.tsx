import type { ReactNode } from 'react';
import { View, type ViewProps } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { Text } from '../Text';

type Props = Pick<ViewProps, 'testID' | 'onLayout'> & {
  /** The value, usually an amount. */
  children: ReactNode;
  label: string;
  /** The colour of its part in the chart. */
  dotClassName: string;
};

/** A colour of a chart with its name and value. */
export const LegendRow = ({ children, label, dotClassName, ...props }: Props) => (
  <View className="items-start" {...props}>
    {children}
    <View className="flex-row items-center gap-1.5">
      <View className={mergeClasses('size-2.5 rounded-full', dotClassName)} />
      <Text className="shrink text-typography-500 text-xs">{label}</Text>
    </View>
  </View>
);
