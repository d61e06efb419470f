import type { Database } from 'better-sqlite3';
import { createClinicTables } from '../clinicTables.ts';
import { type Step, steps } from './steps.ts';

/** The code of the error for data that a newer version has changed. */
export const NEWER_DATA = 'NEWER_DATA';

/**
 * Brings the tables of a data folder to what this version works with. The database keeps the number of the last step
 * that it took in `user_version`, which is written together with what the step did, or not at all.
 */
export const updateTables = (sqlite: Database, all: readonly Step[] = steps): void => {
  const countTaken = () => sqlite.pragma('user_version', { simple: true }) as number;
  if (countTaken() > all.length) {
    throw Object.assign(new Error('A newer version has changed the data'), { code: NEWER_DATA });
  }
  // The clinics' tables come first: steps may read them.
  sqlite.transaction(() => createClinicTables(sqlite)).immediate();

  const takeNext = sqlite.transaction((): boolean => {
    const taken = countTaken();
    const step = all[taken];
    if (!step) return false;
    step(sqlite);
    sqlite.pragma(`user_version = ${taken + 1}`);
    return true;
  });
  // A step may replace a table by a new one: dropping the old one would delete all that refers to its rows.
  sqlite.pragma('foreign_keys = OFF');
  while (takeNext.immediate());
  sqlite.pragma('foreign_keys = ON');
};
