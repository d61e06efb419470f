import { View } from 'react-native';
import { Text } from '#/components/Text';

/** Begins a group of rows in the console's lists. */
export const ClinicSectionHeader = ({ title, count }: { title: string; count?: string }) => (
  <View className="flex-row items-center justify-between gap-3 border-outline-200 border-y bg-background-100 px-4 py-2">
    <Text role="heading" className="font-semibold text-sm">
      {title}
    </Text>
    {count !== undefined && <Text className="text-typography-500 text-xs">{count}</Text>}
  </View>
);
