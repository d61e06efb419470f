import { View } from 'react-native';
import { FirstSyncState } from '#/components/lists/FirstSyncState';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { Spinner } from '#/components/Spinner';
import { useIsLate } from '#/components/useIsLate';
import { useSystemStatus } from '#/library/data/liveQueries';

type Props = {
  /** Whether the panel's query has answered. */
  isRead: boolean;
  /** What is listed, as "المواعيد". */
  name: string;
  /** The text when there are no rows. */
  emptyText: string;
  /** Says what the panel doesn't list, where `emptyText` could be misunderstood. */
  emptyDetail?: string;
  icon: Parameters<typeof stateIcon>[0];
};

/** A panel's content without rows: there are none, or they are still being synced or read. */
export function NothingInPanel({ isRead, name, emptyText, emptyDetail, icon }: Props) {
  const { isFirstSyncCompleted } = useSystemStatus();
  const isLate = useIsLate(!isRead);
  if (!isRead && !isLate) return null;
  return (
    <View className="grow items-center justify-center py-6">
      {!isFirstSyncCompleted ? (
        <FirstSyncState variant="compact" name={name} />
      ) : isRead ? (
        <NonIdealState variant="compact" icon={stateIcon(icon)} title={emptyText} subtitle={emptyDetail} />
      ) : (
        <Spinner />
      )}
    </View>
  );
}
