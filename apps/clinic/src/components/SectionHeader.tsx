import type { ReactNode } from 'react';
import { View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { Text } from './Text';

/** Begins a section of a screen; at its end stands at most one link. */
export const SectionHeader = ({
  title,
  children,
  className,
}: {
  title: string;
  children?: ReactNode;
  className?: string;
}) => (
  <View className={mergeClasses('flex-row items-center justify-between px-edge pt-6 pb-2', className)}>
    <Text role="heading" className="font-semibold text-sm text-typography-700">
      {title}
    </Text>
    {children}
  </View>
);
