import { type ExportLook, ExportMenu } from './ExportMenu';
import { type ExportedList, useListExport } from './useListExport';

type Props<Row, Filters extends object> = ExportLook & ExportedList<Row, Filters> & { isEmpty: boolean };

/** The export menu of a list, whose filters the export names. */
export function ExportMenuButton<Row, Filters extends object>({
  config,
  filters,
  fetchRows,
  whose,
  remarks,
  ...look
}: Props<Row, Filters>) {
  return (
    <ExportMenu {...look} title={config.title} run={useListExport({ config, filters, fetchRows, whose, remarks })} />
  );
}
