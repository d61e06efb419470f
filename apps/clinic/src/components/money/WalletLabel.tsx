import Check from 'lucide-react-native/icons/check';
import { View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { Icon } from '../Icon';
import type { RenderItem } from '../pickers/OptionRow';
import { Text } from '../Text';

type Props = { label: string; className?: string };

/** A wallet's name on one line. A long one is cut before the currency, which follows in brackets. */
export function WalletLabel({ label, className }: Props) {
  const end = label.lastIndexOf(' (');
  const [name, currency] = end < 0 ? [label] : [label.slice(0, end), label.slice(end)];
  return (
    <View className="min-w-0 shrink flex-row">
      <Text numberOfLines={1} className={mergeClasses('shrink text-sm', className)}>
        {name}
      </Text>
      {currency && <Text className={mergeClasses('shrink-0 text-sm', className)}>{currency}</Text>}
    </View>
  );
}

/** A wallet in a picker's list. */
export const renderWallet: RenderItem = ({ textValue = '' }, { isSelected }) => (
  <>
    <View className="min-w-0 flex-1 flex-row">
      <WalletLabel label={textValue} className={isSelected ? 'font-semibold' : undefined} />
    </View>
    {isSelected && <Icon as={Check} className="size-5 text-primary-700" />}
  </>
);
