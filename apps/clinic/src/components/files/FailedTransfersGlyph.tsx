/*
 * Draws a red file icon beside a count, which is written by the current locale's number formatter.
 * Whatever count comes in is shown, zero included, so the caller decides when there is nothing to
 * tell.
 */
import FileX from 'lucide-react-native/icons/file-x';
import { View } from 'react-native';
import { useLocale } from '#/library/locale/LocaleProvider';
import { Icon } from '../Icon';
import { Text } from '../Text';

/** The number of uploads and downloads that have failed for good. */
export function FailedTransfersGlyph({ count }: { count: number }) {
  const { numberFormatter } = useLocale();
  return (
    <View className="shrink-0 flex-row items-center gap-1">
      <Icon as={FileX} className="size-3.5 text-error-600" />
      <Text className="text-error-600 text-xs">{numberFormatter.format(count)}</Text>
    </View>
  );
}
