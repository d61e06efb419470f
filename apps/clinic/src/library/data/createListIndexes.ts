import type { CommonPowerSyncDatabase } from '@powersync/common';
import { describe } from '@quorvelane/domain/tables';

/**
 * Long lists are narrowed, sorted and counted in these alone, without reading the rows. They begin with the row's id,
 * which the engine's own indexes can't hold. With more columns the database thinks them larger than the table itself.
 */
export const LIST_INDEXES = [
  {
    name: 'patient_order',
    table: 'patient_profiles',
    columns: ['organization_id', 'archived_at', 'updated_at', 'created_at'],
  },
  {
    name: 'treatment_bills',
    table: 'treatments',
    columns: ['patient_profile_id', 'currency', 'amount', 'assigned_organization_member_id'],
  },
] as const;

export const createListIndexes = async (powersync: CommonPowerSyncDatabase) => {
  for (const { name, table, columns } of LIST_INDEXES) {
    // As the engine's views read a column: written in any other way, the index would not be used.
    const values = columns.map((column) => {
      const type = describe(table).columns[column]?.kind === 'real' ? 'REAL' : 'TEXT';
      return `CAST(json_extract(data, '$.${column}') as ${type})`;
    });
    await powersync.execute(`CREATE INDEX IF NOT EXISTS ${name} ON ps_data__${table}(id, ${values.join(', ')})`);
  }
};
