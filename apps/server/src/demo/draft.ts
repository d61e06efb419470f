import type { StoredRow, TableName } from '@quorvelane/domain/tables';
import { stableId } from '../store/stableId.ts';
import type { RowChange } from '../sync/applyChange.ts';
import type { Calendar } from './calendar.ts';
import type { Random } from './random.ts';

/** The rows of a clinic while it is being made up. */
export type Draft = {
  clinicId: string;
  random: Random;
  calendar: Calendar;
  /** The day on which the clinic opened, counted from today. */
  firstDay: number;
  /** Adds a row, made at `created_at`, and gives its id. */
  add<T extends TableName>(table: T, row: Partial<StoredRow<T>>): string;
  rows: RowChange[];
};

export const makeDraft = (clinicId: string, random: Random, calendar: Calendar, firstDay = -730): Draft => {
  const rows: RowChange[] = [];
  const counts = new Map<TableName, number>();
  return {
    clinicId,
    random,
    calendar,
    firstDay,
    rows,
    add: (table, row) => {
      const count = (counts.get(table) ?? 0) + 1;
      counts.set(table, count);
      const id = row.id ?? stableId('demo', clinicId, table, String(count));
      const created_at = (row as { created_at?: string }).created_at ?? calendar.at(firstDay, 9 * 60);
      rows.push({
        table,
        id,
        row: { created_at, updated_at: created_at, ...row, id } as Partial<StoredRow<TableName>>,
      });
      return id;
    },
  };
};
