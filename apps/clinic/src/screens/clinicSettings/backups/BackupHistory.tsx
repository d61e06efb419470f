/*
 * Shows a spinner while loading, nothing for an empty history, and otherwise a scrolling list of
 * backups. It compares each record with one successful backup to tell its row whether a failure
 * has been made up for, and passes the download props through untouched.
 */
import { View } from 'react-native';
import { InnerList } from '#/components/lists/InnerList';
import { Spinner } from '#/components/Spinner';
import { Text } from '#/components/Text';
import { type BackupActions, BackupHistoryItem } from './BackupHistoryItem';
import type { BackupHistoryRecord } from './backupRecords';

const TITLE = 'النُّسَخ الأخيرة';
/** This height cuts the last visible row in half, which shows that the list can be scrolled. */
const LARGEST_HEIGHT = 286;
const keyOf = ({ id }: BackupHistoryRecord) => id;

type Props = BackupActions & { records: readonly BackupHistoryRecord[]; isLoading: boolean };

/** The list of the clinic's latest backups. */
export function BackupHistory({ records, isLoading, ...actions }: Props) {
  if (isLoading) {
    return (
      <View className="items-center py-4">
        <Spinner />
      </View>
    );
  }
  if (records.length === 0) return null;
  // Takes the first record that did not fail, which is the latest as long as the records come
  // newest first. With a failure at 12:00, a success at 11:00 and a failure at 10:00, only the
  // 10:00 row has a newer backup. If all failed, none has.
  const lastMade = records.find(({ status }) => status !== 'failed');
  return (
    <View className="overflow-hidden rounded-lg border border-outline-200">
      <Text role="heading" aria-level={2} className="px-4 py-3 font-semibold text-sm">
        {TITLE}
      </Text>
      <InnerList
        label={TITLE}
        maxHeight={LARGEST_HEIGHT}
        data={records}
        keyExtractor={keyOf}
        renderItem={({ item }: { item: BackupHistoryRecord }) => (
          <BackupHistoryItem
            record={item}
            hasNewer={lastMade !== undefined && lastMade.createdAt > item.createdAt}
            {...actions}
          />
        )}
        extraData={actions}
        estimatedItemSize={53}
      />
    </View>
  );
}
