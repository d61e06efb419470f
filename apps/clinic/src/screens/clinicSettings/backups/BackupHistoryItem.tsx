/*
 * Draws one row of the backup history. The status decides the icon, the colour and the second
 * line, which holds either the counts or advice; the destination decides between the Google Drive
 * logo and the download or expiry parts. The row keeps no state of its own and reports a press
 * through `onDownload`.
 */
import { useValue } from '@legendapp/state/react';
import CircleCheck from 'lucide-react-native/icons/circle-check';
import CircleX from 'lucide-react-native/icons/circle-x';
import Clock from 'lucide-react-native/icons/clock';
import Download from 'lucide-react-native/icons/download';
import { View } from 'react-native';
import { Badge } from '#/components/Badge';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { Icon } from '#/components/Icon';
import { GoogleDriveLogo } from '#/components/icons/GoogleDriveLogo';
import { Text } from '#/components/Text';
import { serverNow } from '#/library/api/serverClock';
import { minute$ } from '#/library/locale/deviceLocale';
import { formatHumanTime } from '#/library/locale/formatHumanTime';
import { useLocale } from '#/library/locale/LocaleProvider';
import { keepHourWhole } from '#/utils/keepHourWhole';
import { sayCount } from '#/utils/sayCount';
import type { BackupHistoryRecord } from './backupRecords';

/**
 * Noun forms by Arabic plural category. `one` and `two` already express the number; the others
 * need it beside them: `few` for 3 to 10, `many` for 11 to 99, `other` for 100.
 */
const TABLES = { one: 'جدول واحد', two: 'جدولان', few: 'جداول', many: 'جدولًا', other: 'جدول' };
const ROWS = { one: 'سجل واحد', two: 'سجلان', few: 'سجلات', many: 'سجلًا', other: 'سجل' };

/**
 * Advice for a failed backup only. A newer backup settles the matter, so it is checked first;
 * otherwise any destination but our own storage gets the advice to check the Google Drive link.
 */
const whatToDo = (isStored: boolean, hasNewer: boolean) => {
  if (hasNewer) return 'أُنشئت بعدها نسخة أحدث، فلا يلزم شيء';
  return isStored ? 'أنشئ نسخة جديدة الآن' : 'تأكّد من ربط Google Drive، ثم أنشئ نسخة جديدة';
};

/**
 * Downloading needs both `showDownload` and `onDownload`; if either is absent, the row has no
 * button.
 */
export type BackupActions = {
  showDownload?: boolean;
  onDownload?: (id: string) => void;
  isDisabled?: boolean;
};

type Props = BackupActions & {
  record: BackupHistoryRecord;
  /** Whether a later backup succeeded: then a failed one needs no action. */
  hasNewer: boolean;
};

/** One backup: its time, its result, and how much it holds or, if it failed, what to do. */
export function BackupHistoryItem({ record, hasNewer, showDownload, onDownload, isDisabled }: Props) {
  const { hourMinuteFormatter, amountFormatter, locale } = useLocale();
  // Renders again every minute: the time is written relative to now.
  useValue(minute$);
  const { id, status, destinationType, downloadAvailable, createdAt, tableCount, totalRows } = record;
  const hasFailed = status === 'failed';
  // Only these backups can be downloaded from here or be marked as expired.
  const isStored = destinationType === 'supabase_storage';
  const color = hasFailed ? 'text-error-600' : 'text-success-700';
  // A function, so that the counts are put into words only for a backup that did not fail.
  const counts = () =>
    `${sayCount(tableCount, TABLES, amountFormatter.format)}، ${sayCount(totalRows, ROWS, amountFormatter.format)}`;
  // Measured against `serverNow()` rather than the device's own date, and computed anew at each
  // render, so the minute's tick above is what keeps it current.
  const time = keepHourWhole(formatHumanTime(createdAt, new Date(serverNow()), hourMinuteFormatter, locale));
  // A stored backup that succeeded shows the expiry badge once `downloadAvailable` is false, and
  // can have the download button only while it is true, so the two never appear together.
  return (
    <View
      testID={`backup-record-${id}`}
      className="min-h-13 flex-row items-center gap-3 border-outline-100 border-t px-4 py-2"
    >
      {!hasFailed && <Text className="sr-only">نجحت</Text>}
      <Icon as={hasFailed ? CircleX : CircleCheck} className={`size-5 ${color}`} />
      <View className="min-w-0 flex-1">
        <View className="flex-row flex-wrap items-center gap-x-2">
          <Text className="text-sm">{time}</Text>
          {hasFailed && <Text className={`font-medium text-sm ${color}`}>فشلت</Text>}
          {destinationType === 'google_drive' && (
            <GoogleDriveLogo width={16} height={14} role="img" aria-label="Google Drive" />
          )}
          {isStored && !downloadAvailable && !hasFailed && (
            <Badge tone="warning" size="xs" icon={Clock}>
              منتهية
            </Badge>
          )}
        </View>
        <Text className="text-typography-500 text-xs">{hasFailed ? whatToDo(isStored, hasNewer) : counts()}</Text>
      </View>
      {showDownload && isStored && downloadAvailable && !hasFailed && onDownload && (
        <Button
          variant="outline"
          action="secondary"
          size="xs"
          isDisabled={isDisabled}
          onPress={() => onDownload(id)}
          aria-label={`تحميل: ${time}`}
          testID={`backup-record-download-${id}`}
        >
          <ButtonIcon as={Download} />
          <ButtonText>تحميل</ButtonText>
        </Button>
      )}
    </View>
  );
}
