import { generateNKeysBetween } from 'fractional-indexing';

export type PhoneNumberRow = { id: string; value: string; order_key: string };

/** Compares as the database does: by code unit, not by locale. */
const compare = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0);

/**
 * The rows that can keep their sort keys: the longest increasing subsequence. Of two equally long ones, the later rows
 * win: if two numbers are swapped, only the row of the new first one changes.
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

/** The sort keys for the wanted order. Anchors keep theirs; the rows between them get new ones. */
const giveKeys = (rows: readonly (PhoneNumberRow | undefined)[], anchors: ReadonlySet<PhoneNumberRow>): string[] => {
  const keys: string[] = [];
  let pending = 0;
  const fill = (end: string | null) => {
    if (pending > 0) keys.push(...generateNKeysBetween(keys.at(-1) ?? null, end, pending));
    pending = 0;
  };
  for (const row of rows) {
    if (!row || !anchors.has(row)) pending += 1;
    else {
      fill(row.order_key);
      keys.push(row.order_key);
    }
  }
  fill(null);
  return keys;
};

/** The smallest set of changes that gives a patient the wanted numbers in the wanted order. */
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
    // A stored key is invalid, so all rows get new ones.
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
