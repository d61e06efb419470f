/*
 * Measures real test databases with `collectDatabaseUsage`, once with exact page sizes and
 * otherwise through a `getAll` that refuses `dbstat`, so that sizes must be worked out without it.
 * The tests compare sizes, order and kinds of tables with what they wrote, then check that one
 * unreadable table or an unknown file size doesn't spoil the rest. `asked` keeps the statements
 * for counting.
 */
import { expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { collectDatabaseUsage, unaccountedBytes } from './databaseUsage';
import { configureFts } from './search/configureFts';

/** As on phones and in browsers, whose database doesn't know how many pages a table has. */
const withoutPageSizes = async () => {
  const { powersync } = await openTestDatabase();
  const asked: string[] = [];
  const getAll = async <Row>(sql: string) => {
    // Thrown before it is noted, so `asked` holds only the statements that were passed on.
    if (sql.includes('dbstat')) throw new Error('no such table: dbstat');
    asked.push(sql);
    return powersync.getAll<Row>(sql);
  };
  return { powersync, asked, database: { getAll } };
};

it('says how much room each table takes, the largest first', async () => {
  const { powersync, database } = await withoutPageSizes();
  await configureFts({ powersync });
  // Each of these letters takes two bytes in UTF-8: 50,000 make 100,000 bytes, and the rest of the
  // row lifts the table above the limit below. Counted in characters, it would stay under it.
  await powersync.execute("INSERT INTO patient_profiles (id, note) VALUES ('a', ?)", ['س'.repeat(50_000)]);
  await powersync.execute("INSERT INTO attachment_downloads (id) VALUES ('a')");

  for (const [source, precision] of [
    [database, 'logical'],
    [powersync, 'exact'],
  ] as const) {
    const usage = await collectDatabaseUsage(source);
    expect(usage.precision).toBe(precision);
    // The row itself, and the change that waits for the server. What is searched is read from the row.
    const large = usage.tables.filter(({ bytes }) => bytes > 100_000).map(({ table }) => table);
    expect(large.sort()).toEqual(['ps_crud', 'ps_data__patient_profiles']);
    expect(usage.tables.map(({ bytes }) => bytes)).toEqual(
      usage.tables.map(({ bytes }) => bytes).sort((a, b) => b - a),
    );
    const kindOf = (name: string) => usage.tables.find(({ table }) => table === name)?.kind;
    const names = [
      'ps_data__labs',
      'ps_data_local__attachment_downloads',
      'ps_crud',
      'fts_versions',
      'sqlite_sequence',
    ];
    expect(names.map(kindOf)).toEqual(['synced', 'local', 'sync_engine', 'search_index', undefined]);
    expect(unaccountedBytes(usage)).toBeLessThan(usage.fileBytes ?? 0);
  }
  await powersync.close();
});

it('adds a large table up in steps, whatever lies between its rows', async () => {
  const { powersync, database, asked } = await withoutPageSizes();
  await powersync.execute('CREATE TABLE "odd""name" (id INTEGER PRIMARY KEY, text, number, empty)');
  // Ten thousand rows, from -10 to 9989, with ids a thousand million apart and some of them
  // negative: steps over fixed ranges of ids would find nearly nothing.
  await powersync.execute(`WITH RECURSIVE n(i) AS (SELECT -10 UNION ALL SELECT i + 1 FROM n WHERE i < 9989)
    INSERT INTO "odd""name" SELECT i * 1000000007, 'سن', 12, NULL FROM n`);
  await powersync.execute('CREATE TABLE small (id TEXT PRIMARY KEY) WITHOUT ROWID');
  await powersync.execute("INSERT INTO small VALUES ('abc'), ('de')");
  const { tables } = await collectDatabaseUsage(database);

  // The two letters take 4 bytes, the number 12 has 2 digits, and NULL adds nothing. The first id,
  // -10000000070, has 12 characters, which makes 18 for its row.
  const { total } = await powersync.get<{ total: number }>('SELECT SUM(length(id) + 4 + 2) AS total FROM "odd""name"');
  const sizeOf = (name: string) => tables.find(({ table }) => table === name);
  expect(sizeOf('odd"name')).toMatchObject({ rows: 10_000, bytes: total });
  expect(sizeOf('small')).toMatchObject({ rows: 2, bytes: 5 });
  expect(asked.filter((sql) => sql.includes('odd""name')).length).toBeGreaterThan(1);
  await powersync.close();
});

it('shows what can be measured when the rest fails', async () => {
  const { powersync, database } = await withoutPageSizes();
  await powersync.execute("INSERT INTO labs (id) VALUES ('a')");
  const usage = await collectDatabaseUsage({
    getAll: async (sql) => {
      if (/page_size|"ps_crud"/.test(sql)) throw new Error('The disk is damaged');
      return database.getAll(sql);
    },
  });
  expect(usage).toMatchObject({ fileBytes: null, freeBytes: null });
  const sizeOf = (name: string) => usage.tables.find(({ table }) => table === name);
  // The insert above has queued a change here, so null says that the rows couldn't be counted, not
  // that there are none.
  expect(sizeOf('ps_crud')).toMatchObject({ bytes: 0, rows: null });
  expect(sizeOf('ps_data__labs')?.rows).toBe(1);
  expect(unaccountedBytes(usage)).toBe(0);
  await powersync.close();
});
