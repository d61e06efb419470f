import type { Schema } from '@powersync/common';

/** The tables that a query names. To ask the engine takes two more questions before each of a screen's first rows. */
export const tablesIn = (sql: string, { tables }: Schema): string[] => {
  const words = new Set(sql.match(/\w+/g));
  return tables.filter(({ name, internalName }) => words.has(name) || words.has(internalName)).map(({ name }) => name);
};
