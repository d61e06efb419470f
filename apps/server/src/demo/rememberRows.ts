import type { Rows } from '../store/rows.ts';

const MAX_REMEMBERED = 20_000;

export type RememberedRows = Rows & { forget: () => void };

/**
 * Reads each row once, while nobody writes: the same patients, treatments and members are asked for again and again.
 * `forget` is for when somebody did.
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
