import type { CommonPowerSyncDatabase } from '@powersync/common';
import { LIST_INDEXES } from '@quorvelane/domain/listIndexes';
import { describe } from '@quorvelane/domain/tables';

export const createListIndexes = async (powersync: CommonPowerSyncDatabase) => {
  for (const { name, table, columns } of LIST_INDEXES) {
    // As the engine's views read a column: written in any other way, the index would not be used.
    const values = columns.map((column) => {
      const description = describe(table).columns[column];
      const type = description?.kind === 'real' ? 'REAL' : 'TEXT';
      return description ? `CAST(json_extract(data, '$.${column}') as ${type})` : column;
    });
    await powersync.execute(`CREATE INDEX IF NOT EXISTS ${name} ON ps_data__${table}(${values.join(', ')})`);
  }
};
