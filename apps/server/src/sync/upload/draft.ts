import { PRICED_TABLES } from '@quorvelane/domain/otherCurrencies';
import { describe, type StoredRow, type TableName } from '@quorvelane/domain/tables';
import type { StoredValue, UploadChange } from '@quorvelane/domain/upload';
import type { Reader } from '../../rights/makeReader.ts';
import type { AnyRow } from '../../store/anyRow.ts';
import type { Rows } from '../../store/rows.ts';
import { enteredCurrencies } from '../otherCurrencyAmounts.ts';

export type DraftedRow = {
  table: TableName;
  id: string;
  /** The stored row, before the transaction. */
  before?: AnyRow;
  /** The row as the transaction leaves it; absent when it deletes it. */
  after?: AnyRow;
  /** The last change that made it so. */
  change: UploadChange;
  /** Columns that were changed by somebody who can't read them. */
  unseen: ReadonlySet<string>;
  /** An insert of a row that exists already, and nothing else, by somebody who can't read all of it. */
  isAddedAgain: boolean;
};

const uniqueKeyOf = (table: TableName, oneFor: readonly string[], row: Record<string, StoredValue>): string =>
  JSON.stringify([table, ...oneFor.map((column) => row[column])]);

/** The ids of a table's drafted rows by their values in a column, also by values that a later change has replaced. */
type Index = { table: TableName; column: string; ids: Map<StoredValue | undefined, Set<string>> };

const enter = ({ column, ids }: Index, { id, after }: Pick<DraftedRow, 'id' | 'after'>): void => {
  const known = ids.get(after?.[column]) ?? new Set();
  ids.set(after?.[column], known.add(id));
};

/**
 * The result of a transaction, calculated in memory. Nothing is written before all of it is checked, and each row is
 * checked in its final state. So a row may refer to another that is added later in the same transaction.
 */
export class Draft {
  readonly #rows: Rows;
  readonly #reader: Reader;
  readonly #drafted = new Map<string, DraftedRow>();
  /** A cache of the stored rows, which stay as they are until all is checked. */
  readonly #stored = new Map<string, AnyRow | undefined>();
  /** The same for those that were found together: each row of a payment is compared with all others. */
  readonly #found = new Map<string, AnyRow[]>();
  /** Of the columns by which drafted rows were searched: a payment may bring thousands, and a search for each. */
  readonly #indexes: Index[] = [];
  /** An index of the drafted rows by their unique columns (`oneFor`): an import brings thousands of rows at once. */
  readonly #lastFor = new Map<string, string>();
  /** Prices and payments that are corrected, by table, until their currencies stand in `#counted`. */
  readonly #corrected = new Map<TableName, AnyRow[]>();
  readonly #counted = new Map<TableName, Set<string>>();
  /** Appointments whose new status was left out: the entry in their status history is left out, too. */
  readonly withoutNewStatus = new Set<string>();
  /** Credit that another device had already made of the same payment, or spent: what belongs to it is skipped as well. */
  readonly knownCredit = new Map<string, UploadChange>();
  /** Payments out of patients' credit, by the id that their device gave them, and with the one that they are stored under. */
  readonly creditPayments = new Map<string, { id: string; change: UploadChange }>();

  constructor(rows: Rows, reader: Reader) {
    this.#rows = rows;
    this.#reader = reader;
  }

  #readStored(table: TableName, id: string): AnyRow | undefined {
    const key = `${table}/${id}`;
    if (!this.#stored.has(key)) this.#stored.set(key, this.#rows.read(table, id) as AnyRow | undefined);
    return this.#stored.get(key);
  }

  get drafted(): Iterable<DraftedRow> {
    return this.#drafted.values();
  }

  get(table: TableName, id: string): DraftedRow | undefined {
    return this.#drafted.get(`${table}/${id}`);
  }

  put(
    table: TableName,
    id: string,
    after: AnyRow | undefined,
    change: UploadChange,
    { unseen = [], isAddedAgain = false }: { unseen?: readonly string[]; isAddedAgain?: boolean } = {},
  ): void {
    const known = this.get(table, id);
    const before = known ? known.before : this.#readStored(table, id);
    this.#drafted.set(`${table}/${id}`, {
      table,
      id,
      before,
      after,
      change,
      unseen: new Set([...(known?.unseen ?? []), ...unseen]),
      isAddedAgain: isAddedAgain && (known?.isAddedAgain ?? true),
    });
    for (const index of this.#indexes) if (index.table === table) enter(index, { id, after });
    if (before && after && table in PRICED_TABLES) {
      const corrected = this.#corrected.get(table) ?? [];
      this.#corrected.set(table, corrected);
      corrected.push(after);
    }
    const { oneFor } = describe(table);
    if (oneFor && after) this.#lastFor.set(uniqueKeyOf(table, oneFor, after), id);
  }

  /** The row as the transaction leaves it. */
  read = <T extends TableName>(table: T, id: string): StoredRow<T> | undefined => {
    const drafted = this.get(table, id);
    return (drafted ? drafted.after : this.#readStored(table, id)) as StoredRow<T> | undefined;
  };

  /** Finds rows as they were before the transaction. */
  findStored: Rows['find'] = (table, where) => {
    const key = JSON.stringify([table, where]);
    const found = this.#found.get(key) ?? (this.#rows.find(table, where) as AnyRow[]);
    this.#found.set(key, found);
    return found as StoredRow<typeof table>[];
  };

  #indexOf(table: TableName, column: string): Index {
    const known = this.#indexes.find((index) => index.table === table && index.column === column);
    if (known) return known;
    const index: Index = { table, column, ids: new Map() };
    for (const row of this.#drafted.values()) if (row.table === table) enter(index, row);
    this.#indexes.push(index);
    return index;
  }

  /** Finds rows as the transaction leaves them, by one value or more. */
  find = <T extends TableName>(table: T, where: Partial<StoredRow<T>>): StoredRow<T>[] => {
    const wanted = Object.entries(where) as [[string, StoredValue], ...[string, StoredValue][]];
    const [[column, value]] = wanted;
    const drafted = [...(this.#indexOf(table, column).ids.get(value) ?? [])].flatMap(
      (id) => this.get(table, id)?.after ?? [],
    );
    return [
      ...this.#rows.find(table, where).filter(({ id }) => !this.get(table, id)),
      ...(drafted.filter((row) => wanted.every(([name, one]) => row[name] === one)) as StoredRow<T>[]),
    ];
  };

  /**
   * The currencies in which the money of all corrected rows of a table was counted; undefined if none is corrected. Kept,
   * since a payment for thousands of treatments may ask for each of its amounts.
   */
  countedCurrenciesOf(table: TableName): ReadonlySet<string> | undefined {
    const counted = this.#counted.get(table) ?? new Set();
    const corrected = this.#corrected.get(table);
    if (!corrected) return undefined;
    this.#counted.set(table, counted);
    for (const row of corrected.splice(0)) for (const one of enteredCurrencies(this, row)) counted.add(one);
    return counted;
  }

  /** Those of the columns that the sender can't read; none if the row is not stored. */
  unseenOf(table: TableName, id: string, columns: readonly string[]): string[] {
    if (!this.#readStored(table, id)) return [];
    const isSeen = this.#reader(table, id);
    return columns.filter((column) => !isSeen(column));
  }

  /** The existing row with the same unique columns (`oneFor`), such as the same label on the same patient. */
  findTwin(table: TableName, values: Record<string, StoredValue>): AnyRow | undefined {
    const { oneFor } = describe(table);
    if (!oneFor?.every((column) => values[column])) return undefined;
    const key = uniqueKeyOf(table, oneFor, values);
    const drafted = this.get(table, this.#lastFor.get(key) ?? '')?.after;
    if (drafted && uniqueKeyOf(table, oneFor, drafted) === key) return drafted;
    const where = Object.fromEntries(oneFor.map((column) => [column, values[column]]));
    return (this.#rows.find(table, where) as AnyRow[]).find(({ id }) => !this.get(table, id));
  }

  /**
   * The row as it was before the transaction, or a new one. Permissions depend on this version: nobody gains a right by
   * first changing whose the row is.
   */
  readFirst = <T extends TableName>(table: T, id: string): StoredRow<T> | undefined => {
    const drafted = this.get(table, id);
    return (drafted ? (drafted.before ?? drafted.after) : this.#readStored(table, id)) as StoredRow<T> | undefined;
  };

  isNew = (table: TableName, id: string): boolean => {
    const drafted = this.get(table, id);
    return !!drafted && !drafted.before;
  };
}
