import type { TableName } from '@quorvelane/domain/tables';

/** Memoises what follows from a table's description: an import needs it for tens of thousands of rows. */
export const perTable = <T>(make: (table: TableName) => T): ((table: TableName) => T) => {
  const made = new Map<TableName, T>();
  return (table) => {
    const known = made.get(table);
    if (known !== undefined) return known;
    const fresh = make(table);
    made.set(table, fresh);
    return fresh;
  };
};
