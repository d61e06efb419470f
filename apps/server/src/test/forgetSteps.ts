import { join } from 'node:path';
import Database from 'better-sqlite3';
import { steps } from '../store/steps/steps.ts';
import { updateTables } from '../store/steps/updateTables.ts';
import type { TestServer } from './startTestServer.ts';

/** The names of all tables and indexes, and of the tables' columns. */
const namesIn = (sqlite: Database.Database) => {
  const read = (query: string) => sqlite.prepare<[], string>(query).pluck().all();
  return {
    index: read("select name from sqlite_schema where type = 'index' and sql <> ''"),
    table: read("select name from sqlite_schema where type = 'table'"),
    column: read(`
      select format('%s drop column %s', one.name, column.name)
      from sqlite_schema one, pragma_table_info(one.name) column where one.type = 'table'
    `),
  };
};

const namesAfter = (count: number) => {
  const sqlite = new Database(':memory:');
  updateTables(sqlite, steps.slice(0, count));
  const names = namesIn(sqlite);
  sqlite.close();
  return names;
};

/**
 * Stops the server, and makes its database one from before its steps were counted: the next start takes them all. What
 * the steps after the first one have added is taken away here.
 */
export const forgetSteps = async (server: TestServer): Promise<void> => {
  await server.pause();
  const sqlite = new Database(join(server.dataDir, 'quorvelane.db'));
  const [first, all] = [namesAfter(1), namesAfter(steps.length)];
  const drop = (kind: keyof typeof all, statement: string) => {
    // Read anew: the columns of a table go with it.
    const added = namesIn(sqlite)[kind].filter((name) => all[kind].includes(name) && !first[kind].includes(name));
    for (const name of added) sqlite.exec(`${statement} ${name}`);
  };
  drop('index', 'drop index');
  drop('table', 'drop table');
  drop('column', 'alter table');
  sqlite.pragma('user_version = 0');
  sqlite.close();
};
