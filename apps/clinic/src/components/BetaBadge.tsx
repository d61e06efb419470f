import { View } from 'react-native';
import { Text } from './Text';

const sizes = { sm: 'px-1 text-2xs', md: 'px-1.5 text-xs' };

/** Follows the name of a feature that is still being tried out. */
export const BetaBadge = ({ size = 'md' }: { size?: keyof typeof sizes }) => (
  <View className="ms-1 shrink-0 justify-center rounded-sm border border-warning-600">
    <Text numberOfLines={1} className={`font-semibold text-warning-700 ${sizes[size]}`}>
      تجريبي
    </Text>
  </View>
);
