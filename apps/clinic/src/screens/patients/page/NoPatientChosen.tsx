import { View } from 'react-native';
import { Text } from '#/components/Text';

/** Stands beside the list until a patient is chosen. Phones show the list itself instead. */
export const NoPatientChosen = () => (
  <View className="flex-1 items-center justify-center bg-background-50 p-6">
    <Text className="text-sm text-typography-500">لم يُختر مريض من القائمة بعد</Text>
  </View>
);
