import { View } from 'react-native';
import { useLocale } from '../library/locale/LocaleProvider';
import { Text } from './Text';

type Props = {
  count: number;
  /** What is counted, for screen readers. */
  label?: string;
  testID?: string;
};

/** How many things wait behind an entry of a menu; renders nothing for 0. */
export function CountPill({ count, label, testID }: Props) {
  const { numberFormatter } = useLocale();
  if (count === 0) return null;
  return (
    <View testID={testID} className="h-5 min-w-5 flex-row items-center justify-center rounded-full bg-error-600 px-1.5">
      {label && <Text className="sr-only">{`${label}: `}</Text>}
      <Text className="font-medium text-2xs text-background-0">{numberFormatter.format(count)}</Text>
    </View>
  );
}
