import Database from 'better-sqlite3';
import { clinicTables } from './clinicTables.ts';

/** How many rows a copy of the clinic's data would hold now. */
export const countRows = (database: string, organizationId: string): number => {
  const sqlite = new Database(database, { readonly: true, fileMustExist: true });
  try {
    return clinicTables
      .flatMap(({ keepIds, findIds }) => {
        sqlite.exec(keepIds);
        return findIds.map((find) => sqlite.prepare(find).run({ clinic: organizationId }).changes);
      })
      .reduce((sum, found) => sum + found, 0);
  } finally {
    sqlite.close();
  }
};
