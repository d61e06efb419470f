import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { replaceEqualDeep } from '@tanstack/react-query';
import type { CompiledQuery, Kysely } from 'kysely';
import type { DbHelpers } from './dbHelpers';
import type { PowerSyncSystem } from './PowerSyncSystem';
import { recordQueryTiming } from './queryTiming';

/** A query of the query builder: it can be run, and its SQL names the tables that it reads. */
export type Executable<Row> = { compile(): CompiledQuery; execute(): Promise<Row[]> };

export type BuildQuery<Row> = (
  db: Kysely<ClinicDatabase>,
  dialect: PowerSyncSystem['dialect'],
  dbHelpers: DbHelpers,
) => Executable<Row>;

/**
 * A row as a query gives it.
 *
 *     type Row = RowOf<typeof createBuildPatientsQuery>;
 */
export type RowOf<
  CreateBuild extends (...given: never[]) => (...given: never[]) => Pick<Executable<unknown>, 'execute'>,
> = Awaited<ReturnType<ReturnType<ReturnType<CreateBuild>>['execute']>>[number];

/** `data` is absent until the first result; after a failure the last good rows stay. */
export type LiveResult<Row> = { data: Row[] | undefined; isLoading: boolean; error: Error | undefined };

const UNREAD: LiveResult<never> = { data: undefined, isLoading: true, error: undefined };

export type LiveSystem = Pick<PowerSyncSystem, 'db' | 'dialect' | 'dbHelpers' | 'watch' | 'changeCount'>;

const watchedTables = new WeakMap<object, string[]>();

/** Names the tables that a query depends on, where it can't be seen from its SQL, as with unions. */
export const watchesTables = <Query extends object>(query: Query, tables: string[]): Query => {
  watchedTables.set(query, tables);
  return query;
};

const momentary = new WeakSet<object>();

/**
 * Marks a query whose rows must not be cached after the last listener has gone, such as free times for appointments:
 * they may be taken by the time that somebody looks for them again.
 */
export const onlyWhileFollowed = <Build extends object>(build: Build): Build => {
  momentary.add(build);
  return build;
};

/**
 * Queries of which all listeners can wait run again only so long after a change, so that the others get the database
 * first.
 */
const LATER_MS = 500;
/**
 * A slow query pauses for this many times its duration before it runs again: else it would keep the database busy
 * during a sync.
 */
const REST_FACTOR = 3;
/** After this time, the cached rows of a query that depends on the time are read again when they are shown. */
const CLOCK_MS = 60_000;
/** Longer than React takes to give up a screen whose query failed, shorter than a person takes to try again. */
const FAILURE_KEPT_MS = 1000;

/** A query that runs again whenever a table that it reads has changed, for as long as it has listeners. */
export class LiveQuery<Row> {
  #result: LiveResult<Row> = UNREAD;
  /** Each listener, and whether it can wait. */
  readonly #listeners = new Map<() => void, boolean>();
  #watching: AbortController | undefined;
  #running: Promise<void> | undefined;
  #isOutdated = false;
  #later: ReturnType<typeof setTimeout> | undefined;
  #forgetting: ReturnType<typeof setTimeout> | undefined;
  #durationMs = 0;
  /** The time and the database's `changeCount` when the latest run began. */
  #startedAt = 0;
  #startedAfter: number | undefined;

  constructor(
    private readonly system: LiveSystem,
    private readonly build: BuildQuery<Row>,
    private readonly name: string | undefined,
    private readonly isSuspense: boolean,
  ) {}

  readonly getResult = () => this.#result;

  readonly subscribe = (listener: () => void, canWait = false) => {
    this.#listeners.set(listener, canWait);
    if (!this.#watching) this.#watch();
    else if (!canWait && this.#later) void this.refresh();
    return () => {
      this.#listeners.delete(listener);
      if (this.#listeners.size > 0) return;
      this.#watching?.abort();
      this.#watching = undefined;
      clearTimeout(this.#later);
      this.#later = undefined;
      if (this.#isForgotten) this.#result = UNREAD;
      if (this.#result.error) this.#forgetFailureSoon();
    };
  };

  get #isForgotten() {
    return this.#listeners.size === 0 && momentary.has(this.build);
  }

  readonly #onChange = () => {
    const isWaitedFor = !this.#result.data || [...this.#listeners.values()].includes(false);
    if (isWaitedFor) void this.refresh();
    else this.#later ??= setTimeout(this.refresh, Math.max(LATER_MS, this.#durationMs * REST_FACTOR));
  };

  /** Runs the query now. If it is running already, it runs once more afterwards. */
  readonly refresh = (): Promise<void> => {
    clearTimeout(this.#later);
    this.#later = undefined;
    if (this.#running) {
      this.#isOutdated = true;
      return this.#running;
    }
    this.#running = this.#runUntilCurrent().finally(() => {
      this.#running = undefined;
    });
    return this.#running;
  };

  /** Resolves with the first result, which may be a failure. */
  readonly load = (): Promise<void> => this.#running ?? this.refresh();

  #query(): Executable<Row> {
    const { db, dialect, dbHelpers } = this.system;
    return this.build(db, dialect, dbHelpers);
  }

  /** The `changeCount` up to which the rows are current. Undefined without rows, or if they depend on a past time. */
  #readAfter(sql: string) {
    const hasRows = this.#running || (this.#result.data && !this.#result.error);
    const isLate = sql.includes("'now'") && performance.now() - this.#startedAt > CLOCK_MS;
    return hasRows && !isLate ? this.#startedAfter : undefined;
  }

  #watch() {
    this.#watching = new AbortController();
    const { signal } = this.#watching;
    try {
      const query = this.#query();
      const { sql, parameters } = query.compile();
      const options = { signal, tables: watchedTables.get(query), since: this.#readAfter(sql) };
      this.system.watch(sql, parameters, { onResult: this.#onChange }, options).catch((error) => this.#fail(error));
    } catch (error) {
      this.#fail(error);
    }
  }

  async #runUntilCurrent() {
    do {
      this.#isOutdated = false;
      this.#startedAt = performance.now();
      this.#startedAfter = this.system.changeCount;
      try {
        const rows = await this.#query().execute();
        if (this.#isForgotten) return;
        this.#durationMs = performance.now() - this.#startedAt;
        if (this.name) {
          recordQueryTiming({
            name: this.name,
            durationMs: this.#durationMs,
            rowCount: rows.length,
            suspense: this.isSuspense,
          });
        }
        // Rows that did not change keep their identity, so that components that show them don't render again.
        const data = replaceEqualDeep(this.#result.data, rows) as Row[];
        if (data !== this.#result.data || this.#result.error) this.#set({ data, isLoading: false, error: undefined });
      } catch (error) {
        this.#fail(error);
      }
    } while (this.#isOutdated);
  }

  #fail(error: unknown) {
    const failure = error instanceof Error ? error : new Error(String(error));
    this.#set({ data: this.#result.data, isLoading: false, error: failure });
    this.#forgetFailureSoon();
  }

  /** A failure that nobody follows is forgotten: else a screen that is tried again would fail at once, unread. */
  #forgetFailureSoon() {
    clearTimeout(this.#forgetting);
    this.#forgetting = setTimeout(() => {
      const { data, error } = this.#result;
      if (!error || this.#listeners.size > 0) return;
      this.#result = { data, isLoading: !data, error: undefined };
      this.#startedAfter = undefined;
    }, FAILURE_KEPT_MS);
  }

  #set(result: LiveResult<Row>) {
    this.#result = result;
    for (const listener of [...this.#listeners.keys()]) listener();
  }
}
