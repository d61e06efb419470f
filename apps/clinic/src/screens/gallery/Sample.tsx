import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Text } from '#/components/Text';

/** A piece of the kit with its title. */
export const Sample = ({ title, children }: { title: string; children: ReactNode }) => (
  <View className="max-w-full gap-2">
    <Text className="text-typography-500 text-xs">{title}</Text>
    <View className="flex-row flex-wrap items-center gap-3">{children}</View>
  </View>
);
