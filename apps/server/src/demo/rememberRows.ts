import type { Rows } from '../store/rows.ts';

const MAX_REMEMBERED = 20_000;

export type RememberedRows = Rows & { forget: () => void };

/**
 * A cache of rows for as long as nobody writes: the same patients, treatments and members are read again and again.
 * `forget` empties it after a write.
 */
export const rememberRows = (rows: Rows): RememberedRows => {
  const known = new Map<string, unknown>();
  const remember = <Result>(key: string, read: () => Result): Result => {
    if (known.has(key)) return known.get(key) as Result;
    if (known.size >= MAX_REMEMBERED) known.clear();
    const result = read();
    known.set(key, result);
    return result;
  };
  return {
    ...rows,
    read: (table, id) => remember(`${table}/${id}`, () => rows.read(table, id)),
    find: (table, where) => remember(`${table}?${JSON.stringify(where)}`, () => rows.find(table, where)),
    forget: () => known.clear(),
  };
};
