import type { ReactNode } from 'react';
import { ScrollView } from 'react-native';
import { useDrawnCount } from '#/components/lists/useDrawnCount';
import { mergeClasses } from '#/utils/mergeClasses';
import { NothingInPanel, type NothingInPanelProps } from './NothingInPanel';

type Props<Row> = NothingInPanelProps & {
  /** Undefined until they are read. */
  rows: readonly Row[] | undefined;
  renderRow: (row: Row, isLast: boolean) => ReactNode;
  className?: string;
  contentClassName?: string;
  testID?: string;
};

/** The rows of a panel, which scroll by themselves: no long list pushes the next panel out of sight. */
export function PanelList<Row>({ rows, renderRow, className, contentClassName, testID, ...empty }: Props<Row>) {
  const drawnCount = useDrawnCount(rows?.length ?? 0);
  if (!rows) return null;
  if (rows.length === 0) return <NothingInPanel {...empty} />;
  return (
    <ScrollView
      className={mergeClasses('max-h-[500px] shrink', className)}
      contentContainerClassName={contentClassName}
      testID={testID}
    >
      {rows.slice(0, drawnCount).map((row, index) => renderRow(row, index === rows.length - 1))}
    </ScrollView>
  );
}
