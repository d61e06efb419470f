const STORED_NAME = /^ps_data(_local)?__/;

/** Counts the changes of the database, and remembers each table's last one by its number. */
export class TableChanges {
  #count = 0;
  readonly #last = new Map<string, number>();

  get count() {
    return this.#count;
  }

  readonly note = (tables: readonly string[]) => {
    this.#count++;
    for (const table of tables) this.#last.set(table.replace(STORED_NAME, ''), this.#count);
  };

  /** Whether one of the tables has changed since `count` was `since`. */
  haveChanged = (tables: readonly string[], since: number) =>
    tables.some((table) => (this.#last.get(table) ?? 0) > since);
}
