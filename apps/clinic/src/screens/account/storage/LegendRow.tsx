import Eraser from 'lucide-react-native/icons/eraser';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { PartRow } from '#/components/charts/PartRow';
import { Text } from '#/components/Text';
import { useIsMobile } from '#/components/viewport';
import type { StorageSlice } from '#/library/files/storage/buildStorageReport';
import { useLocale } from '#/library/locale/LocaleProvider';
import { mergeClasses } from '#/utils/mergeClasses';
import { sayCount } from '#/utils/sayCount';
import { StorageSize } from './StorageSize';

const ITEMS = { one: 'عنصر واحد', two: 'عنصران', few: 'عناصر', many: 'عنصرًا', other: 'عنصر' };

type Props = {
  slice: StorageSlice;
  color: string;
  /** The slice's share of the total, formatted. */
  percent: string;
  isFirst: boolean;
  /** Absent if the slice can't be freed. */
  onEvict?: () => void;
  isBusy: boolean;
};

/** A row of the chart's legend: the colour, name and size of a slice, and a button to free it. */
export function LegendRow({ slice: { label, items, bytes }, color, percent, isFirst, onEvict, isBusy }: Props) {
  const { numberFormatter } = useLocale();
  const isMobile = useIsMobile();
  const size = (
    <View className="min-w-24 flex-row items-baseline justify-end gap-2">
      <Text className="font-num text-typography-500 text-xs">{percent}</Text>
      <StorageSize bytes={bytes} className="text-sm" unitClassName="text-xs" />
    </View>
  );
  const button = onEvict && (
    <Button
      variant="outline"
      action="secondary"
      size="xs"
      isDisabled={isBusy}
      onPress={onEvict}
      aria-label={`إفراغ: ${label}`}
      testID="storage-evict-button"
    >
      <ButtonIcon as={Eraser} />
      <ButtonText>إفراغ</ButtonText>
    </Button>
  );
  return (
    <PartRow
      isFirst={isFirst}
      endText={
        <View className={mergeClasses('items-end gap-2', !isMobile && 'flex-row items-center gap-3')}>
          {isMobile ? size : button}
          {isMobile ? button : size}
        </View>
      }
    >
      <View className="size-3.5 shrink-0 rounded-full" style={{ backgroundColor: color }} />
      {/* Never truncated: some labels differ only in the brackets at their end. */}
      <View className="shrink">
        <Text className="text-sm">{label}</Text>
        {items != null && (
          <Text className="text-typography-500 text-xs">{sayCount(items, ITEMS, numberFormatter.format)}</Text>
        )}
      </View>
    </PartRow>
  );
}
