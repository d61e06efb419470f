import Database from 'better-sqlite3';
import { steps } from '../store/steps/steps.ts';
import { updateTables } from '../store/steps/updateTables.ts';

/** The names of all tables and indexes, and of the tables' columns, after the first so many steps. */
const namesAfter = (count: number) => {
  const sqlite = new Database(':memory:');
  updateTables(sqlite, steps.slice(0, count));
  const read = (query: string) => sqlite.prepare<[], string>(query).pluck().all();
  const names = {
    table: read("select name from sqlite_schema where type = 'table'"),
    index: read("select name from sqlite_schema where type = 'index' and sql <> ''"),
    column: read(`
      select format('%s drop column %s', one.name, column.name)
      from sqlite_schema one, pragma_table_info(one.name) column where one.type = 'table'
    `),
  };
  sqlite.close();
  return names;
};

/**
 * Makes a database one from before its steps were counted: the next start takes them all. What the steps after the first
 * one add is taken away here.
 */
export const forgetSteps = (sqlite: Database.Database): void => {
  const [first, all] = [namesAfter(1), namesAfter(steps.length)];
  const added = (kind: keyof typeof all) => all[kind].filter((name) => !first[kind].includes(name));
  const isOfFirst = (column: string) => first.table.includes(column.split(' ')[0] ?? '');
  sqlite.exec(
    [
      ...added('index').map((name) => `drop index ${name}`),
      ...added('table').map((name) => `drop table ${name}`),
      ...added('column')
        .filter(isOfFirst)
        .map((column) => `alter table ${column}`),
      'pragma user_version = 0',
    ].join(';'),
  );
};
