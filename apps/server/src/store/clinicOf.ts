import { describe, type TableName } from '@quorvelane/domain/tables';

type Row = Readonly<Record<string, unknown>>;

/** Reads a row by its id; undefined when there is none. */
export type ReadRow = (table: TableName, id: string) => Row | undefined;

const MAX_STEPS = 6;

/**
 * The clinic that a row belongs to, followed through the rows that it names; null for rows of a user or of
 * everybody, and for rows whose parents are gone.
 *
 *     clinicOf(read, 'treatment_notes', note) // the clinic of the note's treatment's patient
 */
export const clinicOf = (read: ReadRow, table: TableName, row: Row, steps = 0): string | null => {
  if (table === 'organizations') return row.id as string;
  if (steps > MAX_STEPS) return null;
  const { clinicBy = [], columns } = describe(table);
  for (const column of clinicBy) {
    const id = row[column];
    if (typeof id !== 'string') continue;
    if (column === 'organization_id') return id;
    const parentTable = columns[column]?.to as TableName;
    const parent = read(parentTable, id);
    const clinic = parent && clinicOf(read, parentTable, parent, steps + 1);
    if (clinic) return clinic;
  }
  return null;
};
