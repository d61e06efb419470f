import { View } from 'react-native';
import { FirstSyncState } from '#/components/lists/FirstSyncState';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { Spinner } from '#/components/Spinner';
import { useIsLate } from '#/components/useIsLate';
import { useSystemStatus } from '#/library/data/liveQueries';

type Props = {
  /** False until the device has answered. */
  isRead: boolean;
  /** What is listed, as "المواعيد". */
  name: string;
  /** Said when there is none. */
  emptyText: string;
  /** What that doesn't mean. */
  emptyDetail?: string;
  icon: Parameters<typeof stateIcon>[0];
};

/** Stands in a panel for rows that are not there, or not yet. */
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
