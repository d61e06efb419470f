import { dropDirectionMarks, foldText } from '@quorvelane/domain/arabic';
import type { StoredRow } from '@quorvelane/domain/tables';
import { perStore } from '../store/perStore.ts';
import type { Rows } from '../store/rows.ts';
import type { Store } from '../store/store.ts';

/** Names as they are compared, however they were typed. */
export const foldName = (name: string): string => foldText(dropDirectionMarks(name)).replace(/\s+/g, ' ').trim();

/** More words than any name has. */
const MOST_WORDS = 12;

/**
 * The folded names of all people and clinics. Folding those of 20,000 people at each search would take 200 ms, in which
 * nobody else is served.
 */
const foldedNamesOf = perStore(({ sqlite }) => {
  const save = sqlite.prepare('insert or replace into folded_names values (?, ?)');
  const remove = sqlite.prepare('delete from folded_names where id = ?');
  return {
    keep: (id: string | null, ...parts: (string | null)[]): void => {
      const name = foldName(parts.filter(Boolean).join(' '));
      if (id && name) save.run(id, name);
      else remove.run(id);
    },
    forget: (id: string | null): void => void remove.run(id),
  };
});

/**
 * An SQL condition, with its values, for people and clinics in whose names all words of a text stand. `column` has
 * their ids.
 */
export const nameCondition = (text: string, column = 'id'): [sql: string, values: string[]] => {
  const words = foldName(text).split(' ').filter(Boolean).slice(0, MOST_WORDS);
  const holdsAll = words.map(() => 'instr(name, ?) > 0').join(' and ') || 'false';
  return [`${column} in (select id from folded_names where ${holdsAll})`, words];
};

/** Keeps the folded names in step with the rows from now on. To be called in a transaction. */
export const followNames = (store: Store, rows: Rows): void => {
  const names = foldedNamesOf(store);
  const keepPerson = ({ user_id, first_name, last_name }: StoredRow<'user_profiles'>) =>
    names.keep(user_id, first_name, last_name);
  const keepClinic = ({ id, name }: StoredRow<'organizations'>) => names.keep(id, name);
  rows.whenWritten('user_profiles', keepPerson);
  rows.whenRemoved('user_profiles', ({ user_id }) => names.forget(user_id));
  rows.whenWritten('organizations', keepClinic);
  rows.whenRemoved('organizations', ({ id }) => names.forget(id));
  // A database may be older than its folded names.
  if (!store.replace('folded_names', 'known')) return;
  for (const profile of rows.find('user_profiles', {})) keepPerson(profile);
  for (const clinic of rows.find('organizations', {})) keepClinic(clinic);
};
