import { View } from 'react-native';
import { Text } from '#/components/Text';

/** Stands over the hours, beside what lasts all day, and is as high as that. */
export const AllDayLabel = ({ height }: { height: number }) => (
  <View className="justify-center px-2" style={{ height }}>
    <Text className="text-typography-600 text-xs">طوال اليوم</Text>
  </View>
);
