import SquareArrowOutUpRight from 'lucide-react-native/icons/square-arrow-out-up-right';
import { View } from 'react-native';
import { Icon } from '../Icon';

/** The icon at the end of a control that leads out of the application. */
export const ExternalLinkIndicator = () => (
  <View className="rtl:-scale-x-100">
    <Icon as={SquareArrowOutUpRight} className="size-4 text-typography-500" />
  </View>
);
