import { describe, type StoredRow, type TableName } from '@quorvelane/domain/tables';
import type { StoredValue, UploadChange } from '@quorvelane/domain/upload';
import type { Reader } from '../../rights/makeReader.ts';
import type { AnyRow } from '../../store/anyRow.ts';
import type { Rows } from '../../store/rows.ts';

export type DraftedRow = {
  table: TableName;
  id: string;
  /** The stored row, before the transaction. */
  before?: AnyRow;
  /** The row as the transaction leaves it; absent when it deletes it. */
  after?: AnyRow;
  /** The last change that made it so. */
  change: UploadChange;
  /** Columns that were changed by somebody whose devices don't get them. */
  unseen: ReadonlySet<string>;
  /** Nothing but an addition of a row that is there, by somebody whose devices don't get all of it. */
  isAddedAgain: boolean;
};

const thingOf = (table: TableName, oneFor: readonly string[], row: Record<string, StoredValue>): string =>
  JSON.stringify([table, ...oneFor.map((column) => row[column])]);

/**
 * A transaction worked out in memory: nothing is written before all of it is judged, and each row is judged by
 * what becomes of it in the end, so that a row may name another that is added later in the same transaction.
 */
export class Draft {
  readonly #rows: Rows;
  readonly #reader: Reader;
  readonly #drafted = new Map<string, DraftedRow>();
  /** What was read of the database, which stays as it is until all is judged. */
  readonly #stored = new Map<string, AnyRow | undefined>();
  /** By what they stand for: an import brings thousands of rows at once. */
  readonly #lastFor = new Map<string, string>();
  /** Appointments whose new status was put aside: its entry in their history goes with it. */
  readonly withoutNewStatus = new Set<string>();
  /** Credit that was made before of the same money: what is sent beside it again is passed over too. */
  readonly knownDeposits = new Map<string, UploadChange>();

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
    const { oneFor } = describe(table);
    if (oneFor && after) this.#lastFor.set(thingOf(table, oneFor, after), id);
  }

  /** The row as the transaction leaves it. */
  read = <T extends TableName>(table: T, id: string): StoredRow<T> | undefined => {
    const drafted = this.get(table, id);
    return (drafted ? drafted.after : this.#readStored(table, id)) as StoredRow<T> | undefined;
  };

  /** As it was before the transaction. */
  findStored: Rows['find'] = (table, where) => this.#rows.find(table, where);

  find = <T extends TableName>(table: T, where: Partial<StoredRow<T>>): StoredRow<T>[] => [
    ...this.#rows.find(table, where).filter(({ id }) => !this.get(table, id)),
    ...[...this.#drafted.values()].flatMap(({ table: drafted, after }) =>
      after && drafted === table && Object.entries(where).every(([column, value]) => after[column] === value)
        ? (after as StoredRow<T>)
        : [],
    ),
  ];

  /** Those of the columns whose stored values the sender's devices don't have; none of a row that is not stored. */
  unseenOf(table: TableName, id: string, columns: readonly string[]): string[] {
    if (!this.#readStored(table, id)) return [];
    const isSeen = this.#reader(table, id);
    return columns.filter((column) => !isSeen(column));
  }

  /** The row that already stands for the same thing, where there may be only one. */
  findTwin(table: TableName, values: Record<string, StoredValue>): AnyRow | undefined {
    const { oneFor } = describe(table);
    if (!oneFor?.every((column) => values[column])) return undefined;
    const thing = thingOf(table, oneFor, values);
    const drafted = this.get(table, this.#lastFor.get(thing) ?? '')?.after;
    if (drafted && thingOf(table, oneFor, drafted) === thing) return drafted;
    const where = Object.fromEntries(oneFor.map((column) => [column, values[column]]));
    return (this.#rows.find(table, where) as AnyRow[]).find(({ id }) => !this.get(table, id));
  }

  /** The row as it was before, or a new one: whoever changes whose a row is gains no right by it. */
  readFirst = <T extends TableName>(table: T, id: string): StoredRow<T> | undefined => {
    const drafted = this.get(table, id);
    return (drafted ? (drafted.before ?? drafted.after) : this.#readStored(table, id)) as StoredRow<T> | undefined;
  };

  isNew = (table: TableName, id: string): boolean => {
    const drafted = this.get(table, id);
    return !!drafted && !drafted.before;
  };
}
