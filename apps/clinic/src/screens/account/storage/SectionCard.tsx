import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Text } from '#/components/Text';
import {
  type StorageReport,
  type StorageSection,
  type StorageSlice,
  sliceSection,
} from '#/library/files/storage/buildStorageReport';
import { LegendRow } from './LegendRow';
import { StorageSize } from './StorageSize';

type Props = {
  title: string;
  subtitle: string;
  report: StorageReport;
  section: StorageSection;
  /** The total from which shares are computed; null while it is being measured. */
  total: number | null;
  colorOf: (slice: StorageSlice) => string;
  /** Formats a share between 0 and 1. */
  percentFormatter: Pick<Intl.NumberFormat, 'format'>;
  onEvict: (slice: StorageSlice) => void;
  isEvicting: boolean;
  /** Shown instead of rows. Without it, an empty section is left out. */
  emptyMessage?: string;
  headerControl?: ReactNode;
  note?: ReactNode;
};

/** One section of the storage report, such as files or the database, with a row for each slice. */
export function SectionCard({
  title,
  subtitle,
  report,
  section,
  total,
  colorOf,
  percentFormatter,
  onEvict,
  isEvicting,
  emptyMessage,
  headerControl,
  note,
}: Props) {
  const { slices, totalBytes } = sliceSection(report, section);
  if (slices.length === 0 && !emptyMessage) return null;
  const percentOf = ({ bytes }: StorageSlice) =>
    total === null ? '' : percentFormatter.format(total > 0 ? bytes / total : 0);
  return (
    <View role="region" aria-label={title} className="rounded-lg border border-outline-200 px-4 pt-3 pb-2">
      <View className="flex-row flex-wrap items-center justify-between gap-x-3">
        <Text role="heading" aria-level={2} className="font-semibold text-base">
          {title}
        </Text>
        {slices.length > 0 && <StorageSize bytes={totalBytes} className="font-num-bold text-base" />}
      </View>
      <View className="min-h-8 flex-row flex-wrap items-center gap-x-3">
        <Text className="text-typography-500 text-xs">{subtitle}</Text>
        {headerControl}
      </View>
      {note ?? <View className="h-px bg-outline-200" />}
      {slices.length === 0 && <Text className="py-3 text-sm text-typography-500">{emptyMessage}</Text>}
      {slices.map((slice, index) => (
        <LegendRow
          key={slice.id}
          slice={slice}
          color={colorOf(slice)}
          percent={percentOf(slice)}
          isFirst={index === 0}
          onEvict={slice.target && (() => onEvict(slice))}
          isBusy={isEvicting}
        />
      ))}
    </View>
  );
}
