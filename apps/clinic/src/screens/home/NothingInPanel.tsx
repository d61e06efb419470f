import { View } from 'react-native';
import { FirstSyncState } from '#/components/lists/FirstSyncState';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { useSystemStatus } from '#/library/data/liveQueries';

export type NothingInPanelProps = {
  /** What is listed, as "المواعيد". */
  name: string;
  /** Said when there is none. */
  emptyText: string;
  icon: Parameters<typeof stateIcon>[0];
};

/** Stands in a panel for rows that are not there, or not yet. */
export function NothingInPanel({ name, emptyText, icon }: NothingInPanelProps) {
  const { isFirstSyncCompleted } = useSystemStatus();
  return (
    <View className="grow items-center justify-center py-6">
      {isFirstSyncCompleted ? (
        <NonIdealState variant="compact" icon={stateIcon(icon)} title={emptyText} />
      ) : (
        <FirstSyncState variant="compact" name={name} />
      )}
    </View>
  );
}
