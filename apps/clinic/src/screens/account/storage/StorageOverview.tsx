/*
 * Draws a ring chart of the report's slices with the total in its middle, and beside it the amount
 * that can be freed. The report and the colours come from the caller, so the component keeps no
 * state. The ring and the total wait for `isMeasuring` to end, while the freeable amount shows as
 * soon as it is above zero.
 */
import { View } from 'react-native';
import { DonutChart } from '#/components/charts/DonutChart';
import { Spinner } from '#/components/Spinner';
import { Text } from '#/components/Text';
import type { StorageReport, StorageSlice } from '#/library/files/storage/buildStorageReport';
import { StorageSize } from './StorageSize';

const RING = 150;

type Props = {
  report: StorageReport;
  colorOf: (slice: StorageSlice) => string;
  /** Hides the total and the chart, which would be wrong while a part is still being measured. */
  isMeasuring: boolean;
  /**
   * Changes just the small status line; the freeable amount stays visible meanwhile.
   */
  isEvicting: boolean;
};

/** How much space the application uses, and how much of it can be freed. */
export function StorageOverview({ report, colorOf, isMeasuring, isEvicting }: Props) {
  const { slices, totalBytes, reclaimableBytes } = report;
  const items = slices.map((slice) => ({ name: slice.label, value: slice.bytes, color: colorOf(slice) }));
  // With nothing to free, a sentence takes the place of a size of 0.
  return (
    <View className="flex-row flex-wrap items-center gap-x-5 gap-y-3">
      <DonutChart items={isMeasuring ? [] : items} height={RING} testID="storage-ring">
        {isMeasuring ? <Spinner /> : <StorageSize bytes={totalBytes} isStacked className="font-num-bold text-xl" />}
      </DonutChart>
      {reclaimableBytes > 0 ? (
        <View className="shrink grow basis-32 gap-1">
          <Text className="text-sm text-typography-600">يمكن تحرير</Text>
          <StorageSize bytes={reclaimableBytes} className="font-num-bold text-2xl" unitClassName="text-xl" />
          <Text role="status" className="text-typography-500 text-xs">
            {isEvicting ? 'جارٍ الإفراغ…' : 'يُعاد تنزيل أي ملف عند فتحه'}
          </Text>
        </View>
      ) : (
        <Text className="shrink grow basis-32 text-sm text-typography-600">لا يوجد ما يمكن تحريره الآن</Text>
      )}
    </View>
  );
}
