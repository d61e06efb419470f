import { type UploadChange, type UploadTransaction, writeJson } from '@quorvelane/domain/upload';
import { rest } from '../../jobs/inSteps.ts';
import { rowsNamedBy } from './waitingUploads.ts';

/** The most changes that are applied at once, while everybody else waits: more than anybody saves by hand. */
export const MOST_AT_ONCE = 500;
const PART_CHANGES = 50;
/** What belongs together is applied at once, so it may not be of any size: more than a doctor treats in a year. */
const MOST_TOGETHER = 4000;
/**
 * With a row of a payment, its amounts in the clinic's other currencies are corrected and deleted. That takes hardly any
 * time, and what could be saved must not be too large to be deleted.
 */
const MOST_WITH_AMOUNTS = 5 * MOST_TOGETHER;
/** Long texts count as so many more changes: a million characters take as long as hundreds of ordinary rows. */
const CHARACTERS_OF_A_CHANGE = 2000;
/** A row that more changes name doesn't tie them together: an import's label, or a wallet that is deleted. */
const MOST_OF_ONE_ROW = 100;
/** The most changes in `shared`, with which each part is judged. */
const MOST_SHARED = 50;
const LOOKED_AT_ONCE = 2000;

/** Changes that name the same rows: a set of a union-find. A group that was joined to another leads there. */
type Group = { changes: UploadChange[]; joined?: Group };

const whole = (group: Group): Group => (group.joined ? whole(group.joined) : group);

const join = (one: Group, other: Group): Group => {
  const [large, small] = one.changes.length < other.changes.length ? [other, one] : [one, other];
  if (large === small) return large;
  for (const change of small.changes) large.changes.push(change);
  small.changes = [];
  small.joined = large;
  return large;
};

const lengthOf = (value: unknown): number =>
  typeof value === 'string' ? value.length : value && typeof value === 'object' ? (writeJson(value)?.length ?? 0) : 0;

const weightOf = ({ value = {} }: UploadChange): number => {
  const length = Object.values(value).reduce<number>((sum, one) => sum + lengthOf(one), 0);
  return 1 + Math.floor(length / CHARACTERS_OF_A_CHANGE);
};

const isAbove = (most: number, changes: readonly UploadChange[]): boolean => {
  let weight = 0;
  return changes.some((change) => {
    weight += weightOf(change);
    return weight > most;
  });
};

const namesIn = (change: UploadChange): string[] => rowsNamedBy(change).map(([table, id]) => `${table}/${id}`);

/** Also a payment's new date, which changes only its rows: the ledger shows those of two dates as two payments. */
const isOfPayment = ({ table_name, operation, value = {} }: UploadChange): boolean =>
  table_name === 'payment_groups' || (table_name === 'transactions' && operation === 'update' && 'paid_at' in value);

const isAmount = ({ table_name }: UploadChange): boolean => table_name === 'transaction_other_currency_amounts';

const isTooLarge = (changes: readonly UploadChange[]): boolean =>
  isAbove(MOST_WITH_AMOUNTS, changes) ||
  isAbove(
    MOST_TOGETHER,
    changes.filter((change) => !isAmount(change)),
  );

export type Parts = {
  /** In the order in which they can be written. */
  parts: UploadChange[][];
  /** The changes of rows that many parts name. They are the first part. */
  shared: UploadChange[];
  /** A change of what belongs together and is too large to be taken in at all. */
  tooLarge?: UploadChange;
};

/**
 * Divides a transaction that is too large to be applied at once, such as an import; undefined for all others. What
 * belongs together stays together, such as a patient and their phone numbers. A payment is never divided, however many
 * treatments it is for: if the server ended in between, its first half would look like all that was paid.
 */
export const inParts = async ({ changes }: UploadTransaction, signal: AbortSignal): Promise<Parts | undefined> => {
  if (!isAbove(MOST_AT_ONCE, changes)) return undefined;
  const isPayment = changes.some(isOfPayment);
  if (isPayment && !isTooLarge(changes)) return undefined;
  const eachChange = async (look: (change: UploadChange) => void) => {
    for (const [index, change] of changes.entries()) {
      look(change);
      if (index % LOOKED_AT_ONCE === 0) await rest(signal);
    }
  };

  const counts = new Map<string, number>();
  await eachChange((change) => {
    for (const name of namesIn(change)) counts.set(name, (counts.get(name) ?? 0) + 1);
  });

  const groups = new Map<string, Group>();
  const shared: UploadChange[] = [];
  const deletedLast: UploadChange[] = [];
  await eachChange((change) => {
    const names = namesIn(change);
    const [own, ...others] = names.map((name) => ((counts.get(name) ?? 0) > MOST_OF_ONE_ROW ? undefined : name));
    const apart = change.operation === 'delete' ? deletedLast : shared;
    if (!own && apart.length < MOST_SHARED) {
      apart.push(change);
      return;
    }
    let group: Group = { changes: [change] };
    for (const name of [own ?? names[0] ?? '', ...others]) {
      if (!name) continue;
      const known = groups.get(name);
      if (known) group = join(whole(known), group);
      groups.set(name, group);
    }
  });

  const parts = [shared];
  let part: UploadChange[] = [];
  let weight = 0;
  const endPart = () => {
    parts.push(part);
    part = [];
    weight = 0;
  };
  for (const group of new Set(groups.values())) {
    for (const change of group.changes) {
      part.push(change);
      weight += weightOf(change);
      if (part.length >= MOST_AT_ONCE) endPart();
    }
    if (weight >= PART_CHANGES) endPart();
  }
  const all = [...parts, part, deletedLast].filter(({ length }) => length > 0);
  const tooLarge = isPayment ? changes : all.find((one) => isAbove(MOST_TOGETHER, one));
  return { parts: all, shared, tooLarge: tooLarge?.[0] };
};
