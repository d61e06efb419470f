import type { StoredRow, TableName } from '@quorvelane/domain/tables';
import type { StoredValue, UploadChange } from '@quorvelane/domain/upload';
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
};

/**
 * A transaction worked out in memory: nothing is written before all of it is judged, and each row is judged by
 * what becomes of it in the end, so that a row may name another that is added later in the same transaction.
 */
export class Draft {
  readonly #rows: Rows;
  readonly #drafted = new Map<string, DraftedRow>();
  /** Appointments whose new status was put aside: its entry in their history goes with it. */
  readonly withoutNewStatus = new Set<string>();

  constructor(rows: Rows) {
    this.#rows = rows;
  }

  get drafted(): Iterable<DraftedRow> {
    return this.#drafted.values();
  }

  get(table: TableName, id: string): DraftedRow | undefined {
    return this.#drafted.get(`${table}/${id}`);
  }

  put(table: TableName, id: string, after: AnyRow | undefined, change: UploadChange): void {
    const known = this.get(table, id);
    const before = known ? known.before : (this.#rows.read(table, id) as AnyRow | undefined);
    this.#drafted.set(`${table}/${id}`, { table, id, before, after, change });
  }

  /** The row as the transaction leaves it. */
  read = <T extends TableName>(table: T, id: string): StoredRow<T> | undefined => {
    const drafted = this.get(table, id);
    return drafted ? (drafted.after as StoredRow<T> | undefined) : this.#rows.read(table, id);
  };

  /** The first row with these values, as the transaction leaves them. */
  find(table: TableName, where: Record<string, StoredValue>): AnyRow | undefined {
    const matches = (row: AnyRow) => Object.entries(where).every(([column, value]) => row[column] === value);
    for (const row of this.#rows.find(table, where) as AnyRow[]) {
      if (!this.get(table, row.id)) return row;
    }
    for (const { table: other, after } of this.drafted) {
      if (other === table && after && matches(after)) return after;
    }
    return undefined;
  }

  /** The row as it was before, or a new one: whoever changes whose a row is gains no right by it. */
  readFirst = <T extends TableName>(table: T, id: string): StoredRow<T> | undefined => {
    const drafted = this.get(table, id);
    return drafted ? ((drafted.before ?? drafted.after) as StoredRow<T>) : this.#rows.read(table, id);
  };

  isNew = (table: TableName, id: string): boolean => {
    const drafted = this.get(table, id);
    return !!drafted && !drafted.before;
  };
}
