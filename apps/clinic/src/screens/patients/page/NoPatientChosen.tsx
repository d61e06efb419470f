import { View } from 'react-native';
import { Text } from '#/components/Text';

/** Beside the list there is nothing yet; on a phone the list itself stands here. */
export const NoPatientChosen = () => (
  <View className="flex-1 items-center justify-center bg-background-50 p-6">
    <Text className="text-sm text-typography-500">لم يُختر مريض من القائمة بعد</Text>
  </View>
);
