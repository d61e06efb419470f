import type { Observable } from '@legendapp/state';
import type { CommonPowerSyncDatabase, SyncStatus } from '@powersync/common';
import { makeKeyedMutex } from '@quorvelane/domain/makeMutex';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { openUserFiles, type UserFiles } from '#/device/files';
import { createId } from '#/utils/createId';
import { pause } from '#/utils/pause';
import { settleWithin } from '#/utils/settleWithin';
import type { DocumentsEngine } from '../files/createDocumentsEngine';
import type { FilesOnlyHere } from '../files/findFilesOnlyHere';
import { createLogger } from '../logging/createLogger';
import { withDeadline } from '../session/deadlines';
import type { supabase$ } from '../session/supabase';
import { forgetUserMemories } from '../storage/userMemory';
import type { DatabaseUsage } from './databaseUsage';
import { dbHelpers } from './dbHelpers';
import type { restoreServer } from './restore/restoreServer';
import { SyncConnection } from './SyncConnection';
import * as search from './search/searchTables';
import { describeSystemStatus, type SyncPriority, type SystemStatus, snapshotPowerSyncStatus } from './syncStatus';
import { TableChanges } from './TableChanges';
import { tablesIn } from './tablesIn';
import { type SyncProgress, trackSyncProgress } from './trackSyncProgress';
import { PendingUploads } from './upload/PendingUploads';
import { completeServer$, forgetUserOnDevice, noteUserOnDevice } from './usersOnDevice';

export type SystemConfig = {
  powersyncUrl: string;
  supabaseUrl: string;
  isResumableUploadSupported: boolean;
  supabase: ReturnType<(typeof supabase$)['peek']>;
};

export type WatchOptions = {
  signal: AbortSignal;
  tables?: string[];
  /** The `changeCount` when the rows were read that the caller has already. */
  since?: number;
};

/**
 * Opening, closing and wiping a user's database run one after the other, whichever system asks. Otherwise a wipe could
 * delete the database of the same user's next sign-in.
 */
const inTurnForUser = makeKeyedMutex();

/** Sync and transfers read much of a large database when they start: the first screen gets its rows before. */
const HEAD_START_MS = 700;
/** Short, since signing out waits for the count. */
const COUNTING_LIMIT_MS = 5000;
/** For the same reason. */
const ASKING_LIMIT_MS = 5000;

const logger = createLogger('PowerSync');

/**
 * The data of one signed-in user on this device. Screens read and write only the local SQLite database, through `db`;
 * PowerSync's engine uploads those writes and downloads what others changed, in the background. So everything works
 * without a network, and nothing waits for one.
 *
 * This class owns the database from opening to removal. What goes on meanwhile has its own places: `SyncConnection`
 * keeps the stream alive, `trackSyncProgress` knows what was downloaded, and `PendingUploads` what is still to be sent.
 * The constructor does nothing; `open` opens the database, and `init` also starts the sync.
 */
export class PowerSyncSystem {
  readonly dialect = 'sqlite3';
  readonly type = 'powersync';
  readonly dbHelpers = dbHelpers;
  readonly instanceId = createId();
  /** Settles when `open` has run, successfully or not; waits for as long as nobody calls it. */
  readonly initialised: Promise<void>;

  /** False before `open`, and after one that failed: nothing can be read or saved then. */
  isOpen = false;

  /** Whether it is not open because this browser keeps no databases. */
  isUnsupported = false;

  /** Why it is not open. */
  failure: unknown;

  /** Undefined until `open` has made the database. */
  db!: Kysely<ClinicDatabase>;

  /** Null until `ensureDocuments` has started it. */
  documents: DocumentsEngine | null = null;

  #powersync: CommonPowerSyncDatabase | null = null;
  #connector: ReturnType<typeof restoreServer> | undefined;
  #connection: SyncConnection | null = null;
  #progress: SyncProgress | null = null;
  #files: UserFiles | undefined;
  #documentsEngine: DocumentsEngine | undefined;
  #startingDocuments: Promise<DocumentsEngine> | undefined;
  #measuring: Promise<DatabaseUsage> | undefined;
  readonly #uploads: PendingUploads;
  readonly #changes = new TableChanges();

  readonly #cleanUps: (() => void)[] = [];
  readonly #headStart: Promise<unknown>;
  #opening: Promise<void> | undefined;
  #syncing: Promise<void> | undefined;
  #shuttingDown: Promise<void> | undefined;
  #settleInitialised!: () => void;

  constructor(
    private readonly config: SystemConfig,
    private readonly userId: string,
  ) {
    this.#uploads = new PendingUploads(userId);
    this.initialised = new Promise((resolve) => {
      this.#settleInitialised = resolve;
    });
    this.#headStart = this.initialised.then(() => pause(HEAD_START_MS));
  }

  get powersync() {
    return this.#powersync;
  }

  /** Opens the database, and starts syncing in the background. Runs once; a failure is logged. */
  readonly init = async (): Promise<void> => {
    await this.open();
    if (this.isOpen && !this.#shuttingDown) this.#syncing ??= this.#driveFirstSyncInBackground();
  };

  /** Opens the database without any request to the server: the session may have ended. */
  readonly open = (): Promise<void> => {
    this.#opening ??= inTurnForUser(this.userId, async () => {
      // Closed before its turn came: the next system opens the file.
      if (this.#shuttingDown) return;
      try {
        this.#progress = await trackSyncProgress(this.userId, this.#uploads.count$);
        this.#cleanUps.push(this.#progress.stop);
        noteUserOnDevice(this.userId);
        await this.#createDatabase();
        await this.#bootstrapSync();
        this.isOpen = true;
      } catch (error) {
        logger.error((error instanceof Error && error.message) || 'Unknown error');
        logger.error('Initialization failed', error);
        this.failure = error;
      }
    }).finally(this.#settleInitialised);
    return this.#opening;
  };

  async #createDatabase() {
    // The database stack is the heaviest part of the application, and no use before somebody signs in.
    const [
      { wrapPowerSyncWithKysely },
      { AppSchema },
      { createPowerSyncDb },
      { QuorvelaneAPIConnector },
      { restoreServer },
      { followContact },
      adapter,
      flags,
      canKeepData,
    ] = await Promise.all([
      import('@powersync/kysely-driver'),
      import('./AppSchema'),
      import('./createPowerSyncDb'),
      import('./upload/QuorvelaneAPIConnector'),
      import('./restore/restoreServer'),
      import('./restore/lastContact'),
      import('./upload/adaptSqliteRecordForSupabaseUpload'),
      import('../flags/featureFlags'),
      import('#/device/database').then(({ canKeepDatabases }) => canKeepDatabases()),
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
    const powersync = await createPowerSyncDb(AppSchema, this.userId);
    this.#powersync = powersync;
    this.#connector = restoreServer(connector, powersync, this.userId);
    const hasPendingUploads = () => this.#uploads.count$.peek() > 0;
    this.#connection = new SyncConnection(powersync, this.#connector, hasPendingUploads, connector.fetchCredentials);
    this.#cleanUps.push(
      this.#uploads.count$.onChange(() => this.#sendWhileFull()),
      connector.lateRefusals.follow(powersync),
      followContact(powersync, this.userId),
      powersync.registerListener({ statusChanged: (status) => this.#noteEngineStatus(status) }),
      powersync.database.registerListener({ tablesUpdated: ({ tables }) => this.#changes.note(tables) }),
    );
    this.db = wrapPowerSyncWithKysely<ClinicDatabase>(powersync);
  }

  #noteEngineStatus(status: SyncStatus) {
    this.#progress?.noteEngineStatus(status);
    // While the server is out of reach, the engine itself says so at each try.
    if (status.connecting) this.#connection?.chooseMethod().catch(() => {});
    void this.#connection?.noteStatus(status);
  }

  async #bootstrapSync() {
    const powersync = this.#opened();
    const closed = this.#untilClosed();
    const [{ prepareSearch }, { createListIndexes }, { migrateLocally }, { outlastPowerCuts }] = await Promise.all([
      import('./search/configureFts'),
      import('./createListIndexes'),
      import('./localMigrations'),
      import('./outlastPowerCuts'),
    ]);
    await powersync.init();
    await outlastPowerCuts(powersync, closed);
    await migrateLocally(powersync, this.db);
    await createListIndexes(powersync);
    // On a full device, nothing can be written, but patients can be looked up.
    await prepareSearch(this, closed).catch((error) => logger.error('The search is not ready', error));
    this.#cleanUps.push(await this.#uploads.follow(powersync));
  }

  #untilClosed() {
    const closed = new AbortController();
    this.#cleanUps.push(() => closed.abort());
    return closed.signal;
  }

  /** Uploads the local writes that wait, as far as that is quickly done. Returns how many are left. */
  readonly sendPendingChanges = async (): Promise<number> =>
    this.#powersync && this.#connector
      ? this.#uploads.sendNow(this.#powersync, this.#connector)
      : this.#uploads.count$.peek();

  /**
   * Whether the server has all that is on this device, but for what waits to be sent. While it can't be asked, or the
   * session has ended, nobody knows: it may have been restored from an older copy, and lack the work of the day.
   */
  readonly hasServerAll = async (): Promise<boolean> => {
    const ask = async () => {
      if (this.isOpen && this.#connector) return this.#connector.hasServerAll();
      // From a database that can't be opened nothing can be restored.
      return !(await this.config.supabase.auth.getUser()).error;
    };
    try {
      return await withDeadline(ask(), ASKING_LIMIT_MS, 'The question what the server has');
    } catch (error) {
      logger.warn('The server does not say whether it has everything', error);
      return false;
    }
  };

  /** What can't be found can't be sent either, and holds nobody up. */
  readonly findFilesOnlyHere = async (): Promise<FilesOnlyHere> => {
    try {
      const find = async () => {
        const { findFilesOnlyHere, findMissingOnServer } = await import('../files/findFilesOnlyHere');
        // Without the database, at least the others are found.
        return findFilesOnlyHere(this.userId, await findMissingOnServer(this.db).catch(() => undefined));
      };
      return await settleWithin(find(), COUNTING_LIMIT_MS, () => new Error('The browser does not answer'));
    } catch (error) {
      logger.warn('The files that only this device has could not be found', error);
      return { unsent: 0, refused: [] };
    }
  };

  #sendWhileFull() {
    this.#connection?.sendWhileFull().catch((error) => logger.warn('Local changes stay on this device for now', error));
  }

  async #driveFirstSyncInBackground() {
    const closed = this.#untilClosed();
    if (this.#progress?.isFirstSyncCompleted$.peek()) await this.#headStart;
    if (closed.aborted) return;
    this.#progress?.followRights(this.#opened(), this.db, closed);
    this.#connection?.connect().catch((error) => logger.warn('Connecting failed', error));
    await this.#progress?.followFirstSync(this.#opened(), closed);
    // Resumes transfers that the last start left unfinished.
    if (!closed.aborted) this.ensureDocuments().catch((error) => logger.warn('The transfers do not go on', error));
  }

  /** Photos and papers on this device. What is here can be read at once, before the documents engine has started. */
  get files(): UserFiles {
    if (this.#shuttingDown) throw new Error('The data system is closed');
    this.#files ??= openUserFiles(this.userId);
    return this.#files;
  }

  /** The engine that sends files and fetches them: one start for all who ask, after the first screen. */
  readonly ensureDocuments = (): Promise<DocumentsEngine> => {
    this.#startingDocuments ??= this.#startDocuments().catch((error) => {
      // Without a network its code may not be there yet, and browsers fail to open files now and then: whoever asks
      // next tries again.
      this.#startingDocuments = undefined;
      throw error;
    });
    return this.#startingDocuments;
  };

  async #startDocuments() {
    await this.#headStart;
    const { openDocumentsEngine } = await import('../files/openDocumentsEngine');
    if (this.#shuttingDown) throw new Error('The data system is closed');
    const engine = openDocumentsEngine(this, this.userId);
    this.#documentsEngine = engine;
    await engine.start();
    this.documents = engine;
    return engine;
  }

  get isDeviceFull$(): Observable<boolean> | undefined {
    return this.#connection?.isDeviceFull$;
  }

  async reconnect() {
    await this.#connection?.reconnect();
  }

  async forceReconnect() {
    await this.#connection?.forceReconnect();
  }

  async reconnectIfStale() {
    await this.#connection?.reconnectIfStale();
  }

  async reconnectIfStreamStalled() {
    await this.#connection?.reconnectIfStreamStalled();
  }

  getPrioritySyncCompletion$(priority: number): Observable<boolean> | null {
    return this.#progress?.isPrioritySynced$[priority as SyncPriority] ?? null;
  }

  getIsFirstSyncCompleted$() {
    return this.#progress?.isFirstSyncCompleted$ ?? null;
  }

  get currentStatus(): SystemStatus {
    if (this.#progress) return this.#progress.status$.peek();
    logger.warn('system status not initialized');
    return describeSystemStatus(snapshotPowerSyncStatus(), false, () => false, 0);
  }

  /** Goes up with every change of the database. */
  get changeCount() {
    return this.#changes.count;
  }

  /**
   * Calls `onResult` whenever a table that the query reads has changed, and at once, unless the caller has its rows
   * already; the caller asks again itself.
   */
  readonly watch = async (
    sql: string,
    _parameters: readonly unknown[],
    { onResult }: { onResult: () => void },
    { signal, tables, since }: WatchOptions,
  ): Promise<void> => {
    const watched = tables ?? tablesIn(sql, this.#opened().schema);
    if (signal.aborted) return;
    this.#changes.follow(watched, onResult, signal);
    if (since === undefined || this.#changes.haveChanged(watched, since)) onResult();
  };

  readonly listenToStatusChange = (callback: (status: SystemStatus) => void, signal: AbortSignal): void => {
    if (!this.#progress) {
      logger.warn('system status not initialized');
      return;
    }
    callback(this.currentStatus);
    const stop = this.#progress.status$.onChange(({ value }) => callback(value));
    signal.addEventListener('abort', stop, { once: true });
  };

  /** Measures the database. In a large clinic that takes seconds, so simultaneous callers share one answer. */
  readonly getDatabaseUsage = (): Promise<DatabaseUsage> => {
    this.#measuring ??= import('./databaseUsage')
      .then(({ collectDatabaseUsage }) => collectDatabaseUsage(this.#opened()))
      .finally(() => {
        this.#measuring = undefined;
      });
    return this.#measuring;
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
      const areFilesGone = await this.#removeFiles();
      const [{ removeDatabase }, { databaseFileName }] = await Promise.all([
        import('#/device/database'),
        import('./createPowerSyncDb'),
      ]);
      await removeDatabase(databaseFileName(this.userId));
      this.#progress ??= await trackSyncProgress(this.userId, this.#uploads.count$);
      this.#progress.reset();
      this.#progress.stop();
      this.#uploads.count$.set(0);
      completeServer$(this.userId).set(null);
      forgetUserMemories(this.userId);
      // Otherwise the next sign-out on this device tries again.
      if (areFilesGone) forgetUserOnDevice(this.userId);
    });

  async #removeFiles() {
    const [{ purgeAttachmentsForUser }, { rememberIncompleteWipe }] = await Promise.all([
      import('#/device/files'),
      import('../signOut/incompleteWipe'),
    ]);
    const { failed } = await purgeAttachmentsForUser(this.userId);
    if (failed.length === 0) return true;
    logger.error(`Files of the user stay on this device: ${failed.join(', ')}`);
    await rememberIncompleteWipe();
    return false;
  }

  async [Symbol.asyncDispose]() {
    await this.close();
  }

  #shutDown(): Promise<void> {
    this.#shuttingDown ??= (async () => {
      // Also an engine that is just starting: what it wrote later would outlast a wipe.
      await this.#documentsEngine?.stop();
      await this.#files?.close();
      if (this.#powersync) await this.#closeDatabase(this.#powersync);
      for (const cleanUp of this.#cleanUps.splice(0).reverse()) cleanUp();
    })();
    return this.#shuttingDown;
  }

  async #closeDatabase(powersync: CommonPowerSyncDatabase) {
    const { isOnlyTabLeftOpen$ } = await import('#/device/tabs');
    try {
      // Where the tabs of a browser share one stream, it goes on for those that stay open. On phones each tab has its
      // own, which the engine ends by itself: else it would go on without a database, and let no other tab sync.
      await powersync.close({ disconnect: isOnlyTabLeftOpen$.peek() || undefined });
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
