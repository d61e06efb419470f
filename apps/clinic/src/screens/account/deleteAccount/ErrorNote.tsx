import CircleAlert from 'lucide-react-native/icons/circle-alert';
import { View } from 'react-native';
import { Icon } from '#/components/Icon';
import { Text } from '#/components/Text';

/** A red box for an error, or for a warning about data that will be lost. */
export const ErrorNote = ({ text, testID }: { text: string; testID?: string }) => (
  <View role="alert" testID={testID} className="flex-row gap-3 rounded-lg border border-error-200 bg-error-100 p-4">
    <Icon as={CircleAlert} className="size-5 text-error-700" />
    <Text className="flex-1 text-error-900">{text}</Text>
  </View>
);
