/*
 * A centred spinner with an optional line of text, which the device-link panels show while they
 * wait.
 */
import { View } from 'react-native';
import { Spinner } from '../Spinner';
import { Text } from '../Text';

export const Waiting = ({ testID, text }: { testID?: string; text?: string }) => (
  <View testID={testID} className="min-h-24 items-center justify-center gap-4">
    <Spinner size="large" />
    {text && <Text className="text-center">{text}</Text>}
  </View>
);
