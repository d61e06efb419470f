import { dropDirectionMarks, foldText } from '@quorvelane/domain/arabic';
import type { StoredRow } from '@quorvelane/domain/tables';
import { perStore } from '../store/perStore.ts';
import type { Rows } from '../store/rows.ts';
import type { Store } from '../store/store.ts';

const fold = (text: string) => foldText(dropDirectionMarks(text)).replace(/\s+/g, ' ').trim();

/** More words than any name has. */
const MOST_WORDS = 12;

/**
 * The names of all accounts as they are compared, however they were typed. Folding 20,000 of them at each search would
 * take 200 ms, in which nobody else is served.
 */
export const peopleNamesOf = perStore(({ sqlite }) => {
  sqlite.exec(
    'create table if not exists people_names (user_id text primary key, name text not null) strict, without rowid',
  );
  const save = sqlite.prepare('insert or replace into people_names values (?, ?)');
  const remove = sqlite.prepare('delete from people_names where user_id = ?');
  return {
    keep: ({ user_id, first_name, last_name }: StoredRow<'user_profiles'>): void => {
      if (!user_id) return;
      const name = fold(`${first_name ?? ''} ${last_name ?? ''}`);
      if (name) save.run(user_id, name);
      else remove.run(user_id);
    },
    forget: ({ user_id }: StoredRow<'user_profiles'>): void => void remove.run(user_id),
  };
});

/** A condition that holds for the people in whose names all words of a text stand, and its values. */
export const nameCondition = (userId: string, text: string): { sql: string; values: string[] } => {
  const values = fold(text).split(' ').filter(Boolean).slice(0, MOST_WORDS);
  const words = values.map(() => 'instr(name, ?) > 0').join(' and ');
  return { sql: `${userId} in (select user_id from people_names where ${words || 'false'})`, values };
};

/** Keeps the names in step with the profiles from now on. To be called in a transaction. */
export const followNames = (store: Store, rows: Rows): void => {
  const names = peopleNamesOf(store);
  rows.whenWritten('user_profiles', names.keep);
  rows.whenRemoved('user_profiles', names.forget);
  // Once for each database, also for those that are older than this table.
  if (store.replace('people_names', 'known')) for (const profile of rows.find('user_profiles', {})) names.keep(profile);
};
