/*
 * Draws the mark for a message that could not be sent, the same in the inbox's rows and under a
 * failed bubble.
 */
import CircleAlert from 'lucide-react-native/icons/circle-alert';
import { View } from 'react-native';
import { Icon } from '#/components/Icon';
import { Text } from '#/components/Text';

export const Unsent = () => (
  <View className="flex-row items-center gap-1">
    <Icon as={CircleAlert} className="size-3.5 text-error-600" />
    <Text className="text-error-600 text-xs">لم يتم الإرسال</Text>
  </View>
);
