import { View } from 'react-native';
import { Text } from '#/components/Text';

/** The label of the all-day row, above the hours. */
export const AllDayLabel = ({ height }: { height: number }) => (
  <View className="justify-center px-2" style={{ height }}>
    <Text className="text-typography-600 text-xs">طوال اليوم</Text>
  </View>
);
