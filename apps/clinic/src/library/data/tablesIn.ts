import type { Schema } from '@powersync/common';

/**
 * The tables whose names occur in a query. The engine can tell, too, but needs two more queries for that, before each
 * screen's first rows.
 */
export const tablesIn = (sql: string, { tables }: Schema): string[] => {
  const words = new Set(sql.match(/\w+/g));
  return tables.filter(({ name, internalName }) => words.has(name) || words.has(internalName)).map(({ name }) => name);
};
