import type { CommonPowerSyncDatabase } from '@powersync/common';

/**
 * Adds triggers that skip writes without effect. The engine replaces every row that comes from the server, even one
 * that this device has just sent itself. Each would be removed from the search index and added again, one by one, and
 * after a large import a save would wait for many seconds.
 */
export const keepUnchangedRows = async (database: CommonPowerSyncDatabase, storageTables: readonly string[]) => {
  const nameOf = (table: string) => `keep_unchanged_${table}`;
  const { n } = await database.get<{ n: number }>(
    'SELECT count(*) AS n FROM sqlite_master WHERE name IN (SELECT value FROM json_each(?))',
    [JSON.stringify(storageTables.map(nameOf))],
  );
  if (n === storageTables.length) return;
  await database.writeTransaction(async (tx) => {
    for (const table of storageTables) {
      // The server leaves out columns that are null; `json_patch` with an empty object does the same.
      await tx.execute(`CREATE TRIGGER IF NOT EXISTS ${nameOf(table)} BEFORE INSERT ON ${table}
        WHEN EXISTS (SELECT 1 FROM ${table} WHERE id = new.id AND (data = new.data OR json_patch('{}', data) = new.data))
        BEGIN SELECT raise(IGNORE); END`);
    }
  });
};
