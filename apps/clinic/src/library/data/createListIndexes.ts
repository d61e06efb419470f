import type { CommonPowerSyncDatabase } from '@powersync/common';

/** As the engine's views read a column; written in any other way, an index would not be used. */
const stored = (column: string, type = 'TEXT') => `CAST(json_extract(data, '$.${column}') as ${type})`;

/**
 * Long lists are narrowed, sorted and counted in these alone, without reading the rows. They begin with the row's id,
 * which the engine's own indexes can't hold. With more columns the database thinks them larger than the table itself.
 */
const INDEXES = [
  [
    'patient_order',
    'ps_data__patient_profiles',
    ['organization_id', 'archived_at', 'updated_at', 'created_at'].map((column) => stored(column)),
  ],
  [
    'treatment_prices',
    'ps_data__treatments',
    [stored('patient_profile_id'), stored('currency'), stored('amount', 'REAL')],
  ],
] as const;

export const createListIndexes = async (powersync: CommonPowerSyncDatabase) => {
  for (const [name, table, values] of INDEXES) {
    await powersync.execute(`CREATE INDEX IF NOT EXISTS ${name} ON ${table}(id, ${values.join(', ')})`);
  }
};
