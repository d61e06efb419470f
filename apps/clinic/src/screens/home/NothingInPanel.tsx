import { View } from 'react-native';
import { FirstSyncState } from '#/components/lists/FirstSyncState';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { useSystemStatus } from '#/library/data/liveQueries';

type Props = {
  /** What is listed, as "المواعيد". */
  name: string;
  /** Said when there is none. */
  emptyText: string;
  /** What that doesn't mean. */
  emptyDetail?: string;
  icon: Parameters<typeof stateIcon>[0];
};

/** Stands in a panel for rows that are not there, or not yet. */
export function NothingInPanel({ name, emptyText, emptyDetail, icon }: Props) {
  const { isFirstSyncCompleted } = useSystemStatus();
  return (
    <View className="grow items-center justify-center py-6">
      {isFirstSyncCompleted ? (
        <NonIdealState variant="compact" icon={stateIcon(icon)} title={emptyText} subtitle={emptyDetail} />
      ) : (
        <FirstSyncState variant="compact" name={name} />
      )}
    </View>
  );
}
