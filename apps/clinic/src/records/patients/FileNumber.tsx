import { isolate } from '@quorvelane/domain/arabic';
import { View } from 'react-native';
import { SearchHighlightedText } from '#/components/HighlightedText';
import { Icon } from '#/components/Icon';
import { IdCard } from '#/components/icons';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { useLocale } from '#/library/locale/LocaleProvider';
import { withLocalDigits } from '#/library/locale/withLocalDigits';

/** A patient's file number, beside the name. It may contain the markers that highlight search matches. */
export function FileNumber({ number }: { number: string }) {
  const { numberFormatter } = useLocale();
  return (
    <View className="shrink-0 flex-row items-center gap-1">
      <Icon as={IdCard} className="size-3.5 text-typography-500" />
      <SearchHighlightedText
        textComponent={SensitiveText}
        // Isolated, because the parts of a number such as 2024/17-B would be reordered within Arabic text.
        preHighlighted={isolate(withLocalDigits(number, numberFormatter))}
        numberOfLines={1}
        className="font-num text-typography-500 text-xs"
      />
    </View>
  );
}
