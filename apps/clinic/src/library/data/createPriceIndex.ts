import type { CommonPowerSyncDatabase } from '@powersync/common';

/** As the engine's views read a column; written in any other way, the index would not be used. */
const stored = (column: string, type: 'TEXT' | 'REAL') => `CAST(json_extract(data, '$.${column}') as ${type})`;

/**
 * What each treatment costs whom, by its id: so that all debts of a clinic are worked out without reading a single
 * treatment. The engine's own indexes can't hold the id of a row.
 */
export const createPriceIndex = (powersync: CommonPowerSyncDatabase) =>
  powersync.execute(
    `CREATE INDEX IF NOT EXISTS treatment_prices ON ps_data__treatments(id, ${stored('patient_profile_id', 'TEXT')}, ${stored('currency', 'TEXT')}, ${stored('amount', 'REAL')})`,
  );
