import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { FirstSyncState } from '../../components/lists/FirstSyncState';
import { useDrawnCount } from '../../components/lists/useDrawnCount';
import { NonIdealState, stateIcon } from '../../components/NonIdealState';
import { useSystemStatus } from '../../library/data/liveQueries';

type Props<Row> = {
  /** Undefined until they are read. */
  rows: readonly Row[] | undefined;
  renderRow: (row: Row, isLast: boolean) => ReactNode;
  /** What is listed, as "المواعيد". */
  name: string;
  /** Said when there is none. */
  emptyText: string;
  icon: Parameters<typeof stateIcon>[0];
  className?: string;
  testID?: string;
};

/** The rows of a panel, which scroll by themselves: no long list pushes the next panel out of sight. */
export function PanelList<Row>({ rows, renderRow, className, testID, ...empty }: Props<Row>) {
  const drawnCount = useDrawnCount(rows?.length ?? 0);
  if (!rows) return null;
  if (rows.length === 0) return <Nothing {...empty} />;
  return (
    <ScrollView className="max-h-[500px] shrink" contentContainerClassName={className} testID={testID}>
      {rows.slice(0, drawnCount).map((row, index) => renderRow(row, index === rows.length - 1))}
    </ScrollView>
  );
}

type NothingProps = Pick<Props<never>, 'name' | 'emptyText' | 'icon'>;

function Nothing({ name, emptyText, icon }: NothingProps) {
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
