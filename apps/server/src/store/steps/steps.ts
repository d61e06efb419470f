import type { Database } from 'better-sqlite3';
import { makeFirstTables } from './makeFirstTables.ts';

export type Step = (sqlite: Database) => void;

/**
 * All changes of the server's own tables, in their order. For a new table or column, add a step at the end:
 *
 *     const addCityToSessions: Step = (sqlite) => sqlite.exec('alter table sessions add column city text');
 *
 * A new data folder takes all steps, an older one those that it lacks. So a step that has landed stays as it is, and
 * depends on nothing that may change.
 *
 * The clinics' tables need no steps, since they follow their description (see clinicTables.ts). Their rows are not changed
 * here: devices would never hear of it. `completeEarlierMembers` changes some once for each database.
 */
export const steps: readonly Step[] = [makeFirstTables];
