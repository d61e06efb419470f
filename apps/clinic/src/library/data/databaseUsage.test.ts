import { expect, it } from 'vitest';
import { openTestDatabase } from '../../../test/openTestDatabase';
import { buildTableSizeQuery, collectDatabaseUsage, unaccountedBytes } from './databaseUsage';
import { configureFts } from './search/configureFts';

it('says how much room each table takes, the largest first', async () => {
  const { powersync } = await openTestDatabase();
  await configureFts({ powersync });
  await powersync.execute("INSERT INTO patient_profiles (id, note) VALUES ('a', ?)", ['x'.repeat(50_000)]);
  await powersync.execute("INSERT INTO attachment_downloads (id) VALUES ('a')");
  const usage = await collectDatabaseUsage(powersync);

  // The row itself, and the change that waits for the server.
  const [first, second, third] = usage.tables;
  expect([first?.table, second?.table].sort()).toEqual(['ps_crud', 'ps_data__patient_profiles']);
  expect(second?.bytes).toBeGreaterThan(50_000);
  expect(third?.bytes).toBeLessThan(50_000);
  const kindOf = (name: string) => usage.tables.find(({ table }) => table === name)?.kind;
  const names = ['ps_data__labs', 'ps_data_local__attachment_downloads', 'ps_crud', 'fts_versions', 'sqlite_sequence'];
  expect(names.map(kindOf)).toEqual(['synced', 'local', 'sync_engine', 'search_index', undefined]);
  expect(usage.fileBytes).toBeGreaterThan(50_000);
  expect(unaccountedBytes(usage)).toBeLessThan(usage.fileBytes ?? 0);
  await powersync.close();
});

it('shows what can be measured when the rest fails', async () => {
  const answers: Record<string, unknown[]> = {
    "SELECT name FROM sqlite_master WHERE type = 'table'": [{ name: 'ps_data__labs' }, { name: 'odd"name' }],
    'PRAGMA page_count': [{ page_count: 10 }],
    'PRAGMA table_info("ps_data__labs")': [{ name: 'id' }],
    [buildTableSizeQuery('ps_data__labs', ['id'])]: [{ row_count: 3, byte_count: 108 }],
    [buildTableSizeQuery('odd"name', [])]: [{ row_count: 7, byte_count: 0 }],
  };
  const getAll = async (sql: string) => {
    if (!answers[sql]) throw new Error(`cannot run ${sql}`);
    return answers[sql] as never;
  };
  const usage = await collectDatabaseUsage({ getAll });
  expect(usage).toMatchObject({ precision: 'logical', fileBytes: null, freeBytes: null });
  expect(usage.tables.map(({ bytes, rows }) => [bytes, rows])).toEqual([
    [108, 3],
    [0, 7],
  ]);
  expect(unaccountedBytes(usage)).toBe(0);
});
