import { generateNKeysBetween } from 'fractional-indexing';

export type PhoneNumberRow = { id: string; value: string; order_key: string };

/** The database's own order: by code unit, not by any language. */
const compare = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0);

/**
 * The rows that can keep their sort keys: the longest increasing subsequence. Of two equally long ones the later rows
 * win, so that of two numbers that change places the one that is now second stays untouched.
 */
const findAnchors = (rows: readonly PhoneNumberRow[]): ReadonlySet<PhoneNumberRow> => {
  const tails: PhoneNumberRow[] = [];
  const before = new Map<PhoneNumberRow, PhoneNumberRow | undefined>();
  for (const row of rows) {
    const found = tails.findIndex((tail) => tail.order_key >= row.order_key);
    const place = found < 0 ? tails.length : found;
    before.set(row, tails[place - 1]);
    tails[place] = row;
  }
  const anchors = new Set<PhoneNumberRow>();
  for (let row = tails.at(-1); row; row = before.get(row)) anchors.add(row);
  return anchors;
};

/** Sort keys for the wanted order. Anchors keep theirs, and the rows between two of them get new ones. */
const giveKeys = (rows: readonly (PhoneNumberRow | undefined)[], anchors: ReadonlySet<PhoneNumberRow>): string[] => {
  const keys: string[] = [];
  let stretch = 0;
  const fill = (end: string | null) => {
    if (stretch > 0) keys.push(...generateNKeysBetween(keys.at(-1) ?? null, end, stretch));
    stretch = 0;
  };
  for (const row of rows) {
    if (!row || !anchors.has(row)) stretch += 1;
    else {
      fill(row.order_key);
      keys.push(row.order_key);
    }
  }
  fill(null);
  return keys;
};

/** What to delete, move and add so that a patient has the wanted numbers in the wanted order, with the fewest changes. */
export const planPhoneNumberRows = (
  current: readonly PhoneNumberRow[],
  wanted: readonly string[],
  createId: () => string,
) => {
  const holders = new Map<string, PhoneNumberRow>();
  const deletes: string[] = [];
  for (const row of [...current].sort((a, b) => compare(a.order_key, b.order_key) || compare(a.id, b.id))) {
    if (wanted.includes(row.value) && !holders.has(row.value)) holders.set(row.value, row);
    else deletes.push(row.id);
  }

  const rows = wanted.map((value) => holders.get(value));
  let keys: string[];
  try {
    keys = giveKeys(rows, findAnchors(rows.filter((row) => row !== undefined)));
  } catch {
    // A stored key that can't be read: all are made anew.
    keys = generateNKeysBetween(null, null, wanted.length);
  }

  const next = wanted.map((value, index) => ({
    id: rows[index]?.id ?? createId(),
    value,
    order_key: keys[index] ?? '',
  }));
  return {
    deletes,
    updates: next
      .filter(({ order_key }, index) => rows[index] && rows[index].order_key !== order_key)
      .map(({ id, order_key }) => ({ id, order_key })),
    inserts: next.filter((_, index) => !rows[index]),
    next,
  };
};
