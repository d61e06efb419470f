import { type Observable, observable } from '@legendapp/state';
import {
  type CommonPowerSyncDatabase,
  type PowerSyncBackendConnector,
  type SyncOptions,
  SyncStreamConnectionMethod,
} from '@powersync/common';
import { lastStageOf } from '@quorvelane/domain/syncStages';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { createId } from '../../utils/createId';
import { createLogger } from '../logging/createLogger';
import { withDeadline } from '../session/deadlines';
import { isTrulyOffline$ } from '../session/offline';
import type { supabase$ } from '../session/supabase';
import { KVStorage } from '../storage/KVStorage';
import { persistedUser$ } from '../storage/persisted';
import { dbHelpers } from './dbHelpers';
import { followOtherTabs } from './followOtherTabs';
import { inTurnForUser } from './inTurnForUser';
import * as search from './search/searchTables';
import {
  describeSystemStatus,
  type StatusSnapshot,
  SYNC_PRIORITIES,
  type SyncPriority,
  type SystemStatus,
  snapshotPowerSyncStatus,
} from './syncStatus';
import { tablesIn } from './tablesIn';
import { forgetUserOnDevice, noteUserOnDevice } from './usersOnDevice';

export type SystemConfig = {
  powersyncUrl: string;
  supabaseUrl: string;
  isResumableUploadSupported: boolean;
  supabase: ReturnType<(typeof supabase$)['peek']>;
};

export type WatchOptions = { signal: AbortSignal; tables?: string[] };

/** Changes that follow one another this closely are shown together. */
const WATCH_THROTTLE_MS = 5;
/** Colleagues see a change within a second, also one that follows another. */
const UPLOAD_THROTTLE_MS = 500;
const RECONNECT_DEBOUNCE_MS = 15_000;
const AFTER_FIRST_SYNC_PAUSE_MS = 50;
/** The sync's first questions to a large database would keep the first screen waiting. */
const HEAD_START_MS = 700;
/** As long as a person who wants to leave may wait for an answer. */
const LAST_UPLOAD_MS = 3000;
const LONGEST_WRITE_MS = 30_000;

/** How long a stream may be silent; the globals let a journey shorten the wait. */
const livenessThresholds = () => {
  const overrides = globalThis as { [name: `__SYNC_LIVENESS_${string}`]: number | undefined };
  return {
    uploadStallMs: overrides.__SYNC_LIVENESS_UPLOAD_STALL_MS__ ?? 45_000,
    readerStallMs: overrides.__SYNC_LIVENESS_READER_STALL_MS__ ?? 300_000,
    debounceMs: overrides.__SYNC_LIVENESS_DEBOUNCE_MS__ ?? RECONNECT_DEBOUNCE_MS,
  };
};

/** The application opens with the newest patients; the older ones arrive while somebody looks at them. */
const neededStageOf = (priority: SyncPriority) => (priority === 1 ? 1 : lastStageOf(priority));

const syncOptions = (): SyncOptions => ({
  crudUploadThrottleMs: UPLOAD_THROTTLE_MS,
  connectionMethod: SyncStreamConnectionMethod.WEB_SOCKET,
});

const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

const logger = createLogger('PowerSync');

/**
 * The data of one signed-in user on this device: the local database that every screen reads and writes, and the
 * sync that keeps it in step with the server. Making one does nothing; `init` opens it.
 */
export class PowerSyncSystem {
  readonly dialect = 'sqlite3';
  readonly type = 'powersync';
  readonly dbHelpers = dbHelpers;
  readonly instanceId = createId();
  /** Settles when `init` has run, successfully or not; waits for as long as nobody calls it. */
  readonly initialised: Promise<void>;

  /** False before `init`, and after one that failed: nothing can be read or saved then. */
  isOpen = false;

  /** Why it is not open: this browser keeps no databases. */
  isUnsupported = false;

  /** There from `init` on. */
  db!: Kysely<ClinicDatabase>;

  #powersync: CommonPowerSyncDatabase | null = null;
  #connector: PowerSyncBackendConnector | undefined;
  #isFirstSyncCompleted$: Observable<boolean> | null = null;
  #isPrioritySynced$: Record<SyncPriority, Observable<boolean>> | null = null;
  /** Remembered, so that it is known too when the database can't be opened. */
  readonly #pendingUploadCount$: Observable<number>;
  readonly #snapshot$ = observable<StatusSnapshot>(snapshotPowerSyncStatus());
  #status$: Observable<SystemStatus> | null = null;

  readonly #cleanUps: (() => void)[] = [];
  #initialising: Promise<void> | undefined;
  #protecting: Promise<void> | undefined;
  #shuttingDown: Promise<void> | undefined;
  #settleInitialised!: () => void;
  #lastStaleReconnectAt = 0;

  constructor(
    private readonly config: SystemConfig,
    private readonly userId: string,
  ) {
    this.#pendingUploadCount$ = persistedUser$(userId, 'pendingUploadCount', 0);
    this.initialised = new Promise((resolve) => {
      this.#settleInitialised = resolve;
    });
  }

  get powersync() {
    return this.#powersync;
  }

  /** Opens the database and starts syncing in the background. Runs once; a failure is logged. */
  readonly init = (): Promise<void> => {
    this.#initialising ??= inTurnForUser(this.userId, async () => {
      // Closed before its turn came: the next system opens the file.
      if (this.#shuttingDown) return;
      try {
        await this.#initializeObservables();
        noteUserOnDevice(this.userId);
        await this.#createDatabase();
        await this.#bootstrapSync();
        this.isOpen = true;
        void this.#driveFirstSyncInBackground();
      } catch (error) {
        logger.error((error instanceof Error && error.message) || 'Unknown error');
        logger.error('Initialization failed', error);
      }
    }).finally(this.#settleInitialised);
    return this.#initialising;
  };

  async #initializeObservables() {
    const olderFlag = await new KVStorage(`${this.userId}.powersync`).getItem('isFirstSyncCompleted');
    const flag = (name: string) => persistedUser$(this.userId, `${this.userId}.${name}`, olderFlag === 'true');
    const isCompleted$ = flag('isFirstSyncCompleted');
    const isSynced$ = { 1: flag('isPriorityOneSyncCompleted'), 2: flag('isPriorityTwoSyncCompleted') };
    this.#isFirstSyncCompleted$ = isCompleted$;
    this.#isPrioritySynced$ = isSynced$;
    const others = followOtherTabs(this.userId, this.#snapshot$.connected);
    this.#cleanUps.push(others.stop);
    this.#status$ = observable(() =>
      describeSystemStatus(
        { ...this.#snapshot$.get(), connected: this.#snapshot$.connected.get() || others.isAnyConnected$.get() },
        isCompleted$.get(),
        (priority) => isSynced$[priority].get(),
        this.#pendingUploadCount$.get(),
      ),
    ) as unknown as Observable<SystemStatus>;
  }

  async #createDatabase() {
    // The database stack is the heaviest part of the application, and no use before somebody signs in.
    const [
      { wrapPowerSyncWithKysely },
      { AppSchema },
      { createPowerSyncDb },
      { QuorvelaneAPIConnector },
      { bringBackLostRows },
      adapter,
      flags,
      canKeepData,
    ] = await Promise.all([
      import('@powersync/kysely-driver'),
      import('./AppSchema'),
      import('./createPowerSyncDb'),
      import('./upload/QuorvelaneAPIConnector'),
      import('./upload/bringBackLostRows'),
      import('./upload/adaptSqliteRecordForSupabaseUpload'),
      import('../flags/featureFlags'),
      import('../../device/database').then(({ canKeepDatabases }) => canKeepDatabases()),
    ]);
    this.isUnsupported = !canKeepData;
    // Nothing is downloaded or written in vain.
    if (this.isUnsupported) throw new Error('This browser keeps no databases');
    const connector = new QuorvelaneAPIConnector(
      this.config.powersyncUrl,
      this.config.supabase,
      adapter.adaptSqliteRecordForSupabaseUpload,
      () => flags.isFrontendTransactionalUploadEnabled$.peek(),
      this.userId,
    );
    const powersync = createPowerSyncDb(AppSchema, this.userId);
    this.#powersync = powersync;
    this.#connector = bringBackLostRows(connector, powersync, this.userId);
    this.#cleanUps.push(
      powersync.registerListener({
        statusChanged: (status) => {
          this.#snapshot$.set(snapshotPowerSyncStatus(status));
          for (const priority of SYNC_PRIORITIES) {
            if (status.statusForPriority(neededStageOf(priority))?.hasSynced)
              this.#isPrioritySynced$?.[priority].set(true);
          }
        },
      }),
    );
    this.db = wrapPowerSyncWithKysely<ClinicDatabase>(powersync);
  }

  async #bootstrapSync() {
    const powersync = this.#opened();
    const [{ configureFts, createEmptyFts, haveArrived, SEARCHED_PRIORITIES }, { createListIndexes }] =
      await Promise.all([import('./search/configureFts'), import('./createListIndexes')]);
    await powersync.init();
    await this.#migrate();
    await createListIndexes(powersync);
    if (haveArrived(powersync.currentStatus, 3)) await configureFts(this);
    else {
      await createEmptyFts(this);
      const ended = new AbortController();
      this.#cleanUps.push(() => ended.abort());
      for (const priority of SEARCHED_PRIORITIES) {
        void powersync
          .waitForStatus((status) => haveArrived(status, priority), ended.signal)
          .then(() => (ended.signal.aborted ? undefined : configureFts(this, priority)))
          .catch((error) => logger.warn('The search could not be filled', error));
      }
    }
    await this.#refreshPendingUploadCount();
    this.#cleanUps.push(
      powersync.onChange(
        { onChange: () => void this.#refreshPendingUploadCount() },
        { tables: ['ps_crud'], throttleMs: 30 },
      ),
    );
  }

  async #migrate() {
    const [{ Migrator }, { LocalMigrationsProvider }] = await Promise.all([
      import('kysely'),
      import('./localMigrations'),
    ]);
    const provider = new LocalMigrationsProvider();
    const wanted = Object.keys(await provider.getMigrations());
    // The migrator reads the description of every table, only to find that there is nothing to do.
    const done = await this.#opened()
      .getAll<{ name: string }>('SELECT name FROM kysely_migration')
      .catch(() => []);
    if (wanted.every((name) => done.some((migration) => migration.name === name))) return;
    const { error } = await new Migrator({ db: this.db, provider })
      .migrateToLatest()
      .catch((failure) => ({ error: failure }));
    if (error) logger.warn('A local migration failed', error);
  }

  async #refreshPendingUploadCount() {
    try {
      // The engine's own count locks the database for writing.
      const { count } = await this.#opened().get<{ count: number }>('SELECT count(*) AS count FROM ps_crud');
      this.#pendingUploadCount$.set(count);
      if (count > 0) this.#protectChanges();
    } catch (error) {
      logger.warn('The upload queue cannot be counted', error);
    }
  }

  #protectChanges() {
    this.#protecting ??= import('./protectChanges')
      .then(({ protectChanges }) => protectChanges())
      .catch((error) => logger.warn('The browser may clear the database away', error));
  }

  /** Sends the local writes that wait, as far as that is quickly done. Tells how many are left. */
  readonly sendPendingChanges = async (): Promise<number> => {
    // What is being stored at this moment, as an import of thousands of patients, counts too.
    const stored = this.#powersync?.writeLock(async () => {});
    await withDeadline(Promise.resolve(stored), LONGEST_WRITE_MS, 'The last write').catch(() => {});
    await this.#refreshPendingUploadCount();
    if (this.#powersync && this.#connector && this.#pendingUploadCount$.peek() > 0) {
      try {
        await withDeadline(this.#connector.uploadData(this.#powersync), LAST_UPLOAD_MS, 'The last upload');
      } catch (error) {
        logger.warn('Local changes stay on this device for now', error);
      }
      await this.#refreshPendingUploadCount();
    }
    return this.#pendingUploadCount$.peek();
  };

  async #driveFirstSyncInBackground() {
    const powersync = this.#opened();
    const connector = this.#connector as PowerSyncBackendConnector;
    const ended = new AbortController();
    this.#cleanUps.push(() => ended.abort());
    if (this.#isFirstSyncCompleted$?.peek()) await pause(HEAD_START_MS);
    if (ended.signal.aborted) return;
    powersync.connect(connector, syncOptions()).catch((error) => logger.warn('Connecting failed', error));

    const setAfterFirstSync = async (flag$: Observable<boolean> | undefined | null, priority?: SyncPriority) => {
      if (!flag$ || flag$.peek()) return;
      try {
        await powersync.waitForFirstSync({ signal: ended.signal, priority: priority && neededStageOf(priority) });
        if (ended.signal.aborted) return;
        if (priority) await pause(AFTER_FIRST_SYNC_PAUSE_MS);
        flag$.set(true);
      } catch (error) {
        logger.warn('The first sync did not complete', error);
      }
    };
    for (const priority of SYNC_PRIORITIES) await setAfterFirstSync(this.#isPrioritySynced$?.[priority], priority);
    await setAfterFirstSync(this.#isFirstSyncCompleted$);
  }

  async reconnect() {
    const powersync = this.#opened();
    if (powersync.connecting || powersync.connected) return;
    await powersync.connect(this.#connector as PowerSyncBackendConnector, syncOptions());
  }

  async forceReconnect() {
    const powersync = this.#opened();
    await powersync.disconnect();
    await powersync.connect(this.#connector as PowerSyncBackendConnector, syncOptions());
  }

  /** When the application or the network comes back: an open stream may be dead without knowing it. */
  async reconnectIfStale() {
    if (!this.#powersync || isTrulyOffline$.peek() || this.#powersync.connecting) return;
    if (Date.now() - this.#lastStaleReconnectAt < RECONNECT_DEBOUNCE_MS) return;
    this.#lastStaleReconnectAt = Date.now();
    await (this.#powersync.connected ? this.forceReconnect() : this.reconnect());
  }

  /** Now and then: a stream that has been silent for too long is made anew. */
  async reconnectIfStreamStalled() {
    if (!this.#powersync || isTrulyOffline$.peek()) return;
    const { lastSyncedAt, dataFlowStatus } = snapshotPowerSyncStatus(this.#powersync.currentStatus);
    if (!lastSyncedAt) return;
    const { uploadStallMs, readerStallMs, debounceMs } = livenessThresholds();
    const silentMs = Date.now() - lastSyncedAt.getTime();
    // An import takes minutes on a slow line, and the engine closes no stream before it is sent.
    const isWaiting = this.#pendingUploadCount$.peek() > 0 && !dataFlowStatus.uploading;
    const isDue = silentMs > readerStallMs || (isWaiting && silentMs > uploadStallMs);
    if (!isDue || Date.now() - this.#lastStaleReconnectAt < debounceMs) return;
    this.#lastStaleReconnectAt = Date.now();
    await this.forceReconnect();
  }

  getPrioritySyncCompletion$(priority: number): Observable<boolean> | null {
    return this.#isPrioritySynced$?.[priority as SyncPriority] ?? null;
  }

  getIsFirstSyncCompleted$() {
    return this.#isFirstSyncCompleted$;
  }

  get currentStatus(): SystemStatus {
    if (this.#status$) return this.#status$.peek();
    logger.warn('system status not initialized');
    return describeSystemStatus(snapshotPowerSyncStatus(), false, () => false, 0);
  }

  /** Calls `onResult` at once and whenever a table that the query reads has changed; the caller asks again itself. */
  readonly watch = async (
    sql: string,
    _parameters: readonly unknown[],
    { onResult }: { onResult: () => void },
    { signal, tables }: WatchOptions,
  ): Promise<void> => {
    const powersync = this.#opened();
    const watched = tables ?? tablesIn(sql, powersync.schema);
    if (signal.aborted) return;
    powersync.onChange(
      { onChange: onResult },
      { tables: watched, signal, throttleMs: WATCH_THROTTLE_MS, triggerImmediate: true },
    );
  };

  readonly listenToStatusChange = (callback: (status: SystemStatus) => void, signal: AbortSignal): void => {
    if (!this.#status$) {
      logger.warn('system status not initialized');
      return;
    }
    callback(this.currentStatus);
    const stop = this.#status$.onChange(({ value }) => callback(value));
    signal.addEventListener('abort', stop, { once: true });
  };

  readonly getDatabaseUsage = async () => {
    const { collectDatabaseUsage } = await import('./databaseUsage');
    return collectDatabaseUsage(this.#opened());
  };

  readonly getSearchResultsCount = (term: string, table: string) => search.getSearchResultsCount(this, term, table);
  readonly getSearchTableQuery = search.getSearchTableQuery;
  readonly searchTable = (table: string, term: string, options?: search.SearchOptions) =>
    search.searchTable(this, term, table, options);
  readonly searchTableHighlight = (table: string, term: string, options?: search.SearchOptions) =>
    search.searchTableHighlight(this, term, table, options);

  close(): Promise<void> {
    return inTurnForUser(this.userId, () => this.#shutDown());
  }

  /** Closes the system and removes the user's data from this device. */
  readonly purge = (): Promise<void> =>
    inTurnForUser(this.userId, async () => {
      await this.#shutDown();
      const [{ removeDatabase }, { databaseFileName }] = await Promise.all([
        import('../../device/database'),
        import('./createPowerSyncDb'),
      ]);
      await removeDatabase(databaseFileName(this.userId));
      if (!this.#isFirstSyncCompleted$) await this.#initializeObservables();
      this.#isFirstSyncCompleted$?.set(false);
      for (const priority of SYNC_PRIORITIES) this.#isPrioritySynced$?.[priority].set(false);
      this.#pendingUploadCount$.set(0);
      forgetUserOnDevice(this.userId);
    });

  async [Symbol.asyncDispose]() {
    await this.close();
  }

  #shutDown(): Promise<void> {
    this.#shuttingDown ??= (async () => {
      if (this.#powersync) await this.#closeDatabase(this.#powersync);
      for (const cleanUp of this.#cleanUps.splice(0).reverse()) cleanUp();
    })();
    return this.#shuttingDown;
  }

  async #closeDatabase(powersync: CommonPowerSyncDatabase) {
    const { isOnlyTabLeftOpen$ } = await import('../../device/tabs');
    try {
      // The tabs of a browser share one stream: it goes on for those that stay open.
      await powersync.close({ disconnect: isOnlyTabLeftOpen$.peek() });
    } catch (error) {
      // The engine refuses to close what it could not open. A damaged file must be let go all the same, or it
      // could never be wiped, and its user never work on this device again.
      logger.warn('The database did not close properly', error);
      await Promise.resolve(powersync.database.close()).catch(() => {});
    }
  }

  #opened(): CommonPowerSyncDatabase {
    if (!this.#powersync) throw new Error('The database is not open');
    return this.#powersync;
  }
}
