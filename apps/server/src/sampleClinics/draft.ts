import type { Enum } from '@quorvelane/domain/enums';
import { describe, type StoredRow, type TableName } from '@quorvelane/domain/tables';
import { timedId } from '@quorvelane/domain/timedId';
import { stableId } from '../store/stableId.ts';
import type { RowChange } from '../sync/applyChange.ts';
import type { Calendar } from './calendar.ts';
import type { Country } from './content/countries.ts';
import { makeRound } from './content/currencies.ts';
import { makeRandom, type Random } from './random.ts';

/** An id as a device would have made it at that time. The same arguments always give the same id. */
export const idMadeAt = (at: string, ...parts: string[]): string => timedId(stableId(...parts), Date.parse(at));

export type Currency = Enum<'Currency'>;

export type ClinicFrame = {
  clinicId: string;
  /** The clinic's first day, as a negative number. */
  firstDay: number;
  calendar: Calendar;
  country: Country;
  /** Those that the clinic works with, its own first. */
  currencies: readonly Currency[];
  /** An amount in another currency, at the rate of that moment. */
  convert(amount: number, from: Currency, to: Currency, at: string): number;
};

/** A clinic while it is being made up. */
export type Draft = ClinicFrame & {
  random: Random;
  /** A random source of its own for what people write down besides: however much that is, all else stays the same. */
  aside: Random;
  /** Adds a row, made at `created_at`, and gives its id. What it names must have been added before. */
  add<T extends TableName>(table: T, row: Partial<StoredRow<T>>): string;
  /** The local price of something that costs so many US dollars in Damascus, rounded as people round prices. */
  price(dollars: number, currency: Currency, at: string): number;
};

/**
 * A generator that makes up a part of a clinic. It yields where no payment or record is half done, so that all rows so
 * far may be written.
 */
export type Drafting<T = void> = Generator<void, T, void>;

/** `takeRows` gives the rows since the last time, in their order; none yet if there are fewer than `atLeast`. */
export const makeDraft = (
  frame: ClinicFrame,
  seed: number,
): { draft: Draft; takeRows(atLeast?: number): RowChange[] } => {
  const { clinicId, firstDay, calendar, convert } = frame;
  const counts = new Map<TableName, number>();
  let rows: RowChange[] = [];
  const draft: Draft = {
    ...frame,
    random: makeRandom(seed),
    aside: makeRandom(seed + 1),
    add: (table, row) => {
      const count = (counts.get(table) ?? 0) + 1;
      counts.set(table, count);
      const created_at = (row as { created_at?: string }).created_at ?? calendar.at(firstDay, 9 * 60);
      const id = row.id ?? idMadeAt(created_at, 'demo', clinicId, table, String(count));
      const times = 'updated_at' in describe(table).columns ? { created_at, updated_at: created_at } : { created_at };
      rows.push({ table, id, row: { ...times, ...row, id } as Partial<StoredRow<TableName>> });
      return id;
    },
    price: (dollars, currency, at) => makeRound(convert(dollars, 'USD', currency, at), currency),
  };
  const takeRows = (atLeast = 0) => {
    if (rows.length < atLeast) return [];
    const taken = rows;
    rows = [];
    return taken;
  };
  return { draft, takeRows };
};
