import type { Database } from 'better-sqlite3';

/**
 * Makes a database one from before its steps were counted: the next start takes them all. What a step after the first
 * one adds is taken away here.
 */
export const forgetSteps = (sqlite: Database): void => {
  sqlite.exec('drop table closed_visits; drop table sent_files; pragma user_version = 0;');
};
