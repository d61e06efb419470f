import Lock from 'lucide-react-native/icons/lock';
import { View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { Icon } from '../Icon';
import { Text } from '../Text';

type Props = { text: string; className?: string; testID?: string };

/** A quiet note that the member's rights limit what is shown beside it. */
export const RightsNote = ({ text, className, testID }: Props) => (
  <View className={mergeClasses('flex-row items-start gap-1.5 px-edge pb-2', className)} testID={testID}>
    <Icon as={Lock} className="mt-0.5 size-3 text-typography-500" />
    <Text className="shrink text-typography-500 text-xs">{text}</Text>
  </View>
);
