import type { Enum } from '@quorvelane/domain/enums';
import { describe, type StoredRow, type TableName } from '@quorvelane/domain/tables';
import { stableId } from '../store/stableId.ts';
import type { RowChange } from '../sync/applyChange.ts';
import type { Calendar } from './calendar.ts';
import { makeRandom, type Random } from './random.ts';

export type Currency = Enum<'Currency'>;

export type ClinicFrame = {
  clinicId: string;
  /** The clinic's first day, as a negative number. */
  firstDay: number;
  calendar: Calendar;
  /** Those that the clinic works with, its own first. */
  currencies: readonly Currency[];
  /** An amount in another currency, at the rate of that moment. */
  convert(amount: number, from: Currency, to: Currency, at: string): number;
};

/** A clinic while it is being made up. */
export type Draft = ClinicFrame & {
  random: Random;
  /** Decides what people write down besides: however much that is, all else stays as it is. */
  aside: Random;
  /** Adds a row, made at `created_at`, and gives its id. What it names must have been added before. */
  add<T extends TableName>(table: T, row: Partial<StoredRow<T>>): string;
  /** Says that what comes belongs to no payment or record that was begun: all rows so far may be written. */
  endOfStory(): void;
};

const ROWS_AT_ONCE = 5000;

/** `write` gets all rows in their order, some thousand at once. */
export const makeDraft = (frame: ClinicFrame, seed: number, write: (rows: RowChange[]) => void) => {
  const { clinicId, firstDay, calendar } = frame;
  const counts = new Map<TableName, number>();
  let rows: RowChange[] = [];
  const flush = () => {
    write(rows);
    rows = [];
  };
  const draft: Draft = {
    ...frame,
    random: makeRandom(seed),
    aside: makeRandom(seed + 1),
    add: (table, row) => {
      const count = (counts.get(table) ?? 0) + 1;
      counts.set(table, count);
      const id = row.id ?? stableId('demo', clinicId, table, String(count));
      const created_at = (row as { created_at?: string }).created_at ?? calendar.at(firstDay, 9 * 60);
      const times = 'updated_at' in describe(table).columns ? { created_at, updated_at: created_at } : { created_at };
      rows.push({ table, id, row: { ...times, ...row, id } as Partial<StoredRow<TableName>> });
      return id;
    },
    endOfStory: () => {
      if (rows.length >= ROWS_AT_ONCE) flush();
    },
  };
  return { draft, flush };
};
