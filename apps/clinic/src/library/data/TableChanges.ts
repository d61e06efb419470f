const STORED_NAME = /^ps_data(_local)?__/;

/** Changes within this time are told together. */
const TOLD_AFTER_MS = 5;

/** `since` is the number of the last change that it knows. */
type Follower = { tables: readonly string[]; onChange: () => void; since: number };

/** Counts the changes of the database, remembers each table's last one by its number, and tells who follows a table. */
export class TableChanges {
  #count = 0;
  readonly #last = new Map<string, number>();
  readonly #followers = new Set<Follower>();
  #telling: ReturnType<typeof setTimeout> | undefined;

  get count() {
    return this.#count;
  }

  readonly note = (tables: readonly string[]) => {
    this.#count++;
    for (const table of tables) this.#last.set(table.replace(STORED_NAME, ''), this.#count);
    this.#telling ??= setTimeout(this.#tell, TOLD_AFTER_MS);
  };

  readonly #tell = () => {
    this.#telling = undefined;
    for (const follower of this.#followers) {
      if (!this.haveChanged(follower.tables, follower.since)) continue;
      follower.since = this.#count;
      follower.onChange();
    }
  };

  /** Whether one of the tables has changed since `count` was `since`. */
  haveChanged = (tables: readonly string[], since: number) =>
    tables.some((table) => (this.#last.get(table) ?? 0) > since);

  /**
   * Calls `onChange` soon after each change of one of the tables. The engine's own `onChange` takes a timer for each
   * query and each change, also of its own tables: during a first download, some hundred a second.
   */
  follow = (tables: readonly string[], onChange: () => void, signal: AbortSignal) => {
    const follower = { tables, onChange, since: this.#count };
    this.#followers.add(follower);
    signal.addEventListener('abort', () => this.#followers.delete(follower), { once: true });
  };
}
