/*
 * Draws a pencil button for a list row, mirrored horizontally when the layout runs from right to
 * left.
 */
import Pencil from 'lucide-react-native/icons/pencil';
import { View } from 'react-native';
import { IconButton } from '../../../components/IconButton';

type Props = { label: string; onPress: () => void; testID: string };

export const EditButton = (props: Props) => (
  <View className="rtl:-scale-x-100">
    <IconButton icon={Pencil} look="row" {...props} />
  </View>
);
