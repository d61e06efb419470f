import { observable } from '@legendapp/state';
import {
  type CommonPowerSyncDatabase,
  type PowerSyncBackendConnector,
  type SyncOptions,
  type SyncStatus,
  SyncStreamConnectionMethod,
} from '@powersync/common';
import { pause } from '#/utils/pause';
import { isStorageFullError } from '../files/classifyStorageError';
import { isTrulyOffline$ } from '../session/offline';
import { persistedDevice$ } from '../storage/persisted';
import { doWebSocketsPass } from './doWebSocketsPass';
import { snapshotPowerSyncStatus } from './syncStatus';

/** The pause between uploads: short enough for colleagues to see each change within a second. */
const UPLOAD_THROTTLE_MS = 500;
const RECONNECT_DEBOUNCE_MS = 15_000;
/** Most connections are there by then. */
const CONNECTING_MS = 2000;

/** How long a stream may be silent. The globals let end-to-end tests shorten these times. */
const livenessThresholds = () => {
  const overrides = globalThis as { [name: `__SYNC_LIVENESS_${string}`]: number | undefined };
  return {
    uploadStallMs: overrides.__SYNC_LIVENESS_UPLOAD_STALL_MS__ ?? 45_000,
    readerStallMs: overrides.__SYNC_LIVENESS_READER_STALL_MS__ ?? 300_000,
    debounceMs: overrides.__SYNC_LIVENESS_DEBOUNCE_MS__ ?? RECONNECT_DEBOUNCE_MS,
  };
};

const { WEB_SOCKET, HTTP } = SyncStreamConnectionMethod;

/** Remembered for the next start, and for further tabs: each would else interrupt the stream that all tabs share. */
const isWithoutSockets$ = persistedDevice$('isWithoutWebSockets', false);
const methodInUse = () => (isWithoutSockets$.peek() ? HTTP : WEB_SOCKET);

/**
 * The engine's connection to the server. The engine itself reconnects when a connection is closed, but a socket can die
 * without being closed, for example while a laptop sleeps. `syncWatchdog` therefore asks here for a new connection
 * when the application or the network comes back, and when nothing has arrived for too long.
 *
 * The stream comes over a WebSocket, which tells within seconds that it is dead. But many a proxy, filter or virus
 * scanner lets none pass, some only from one day on. Where the server answers requests and nothing on WebSockets, the
 * stream comes over HTTP until they pass again. While the server is away, nothing changes.
 */
export class SyncConnection {
  #lastReconnectAt = 0;
  #isChoosing = false;
  /**
   * Whether the sync has stopped until the next start, because this device has no room for what arrives. The engine
   * would fetch the same again and again, at somebody's cost.
   */
  readonly isDeviceFull$ = observable(false);

  constructor(
    private readonly powersync: CommonPowerSyncDatabase,
    private readonly connector: PowerSyncBackendConnector,
    private readonly hasPendingUploads: () => boolean,
    /** Apart from the connector, which brings back all that a restored server lacks before it gives credentials. */
    private readonly askServer: () => Promise<{ endpoint: string }>,
  ) {}

  async connect() {
    if (this.isDeviceFull$.peek()) return;
    const options: SyncOptions = { crudUploadThrottleMs: UPLOAD_THROTTLE_MS, connectionMethod: methodInUse() };
    await this.powersync.connect(this.connector, options);
  }

  /** Called while the engine connects. */
  async chooseMethod() {
    if (this.#isChoosing) return;
    this.#isChoosing = true;
    try {
      await pause(CONNECTING_MS);
      const isFine = this.powersync.connected && methodInUse() === WEB_SOCKET;
      if (isFine || isTrulyOffline$.peek()) return;
      const method = await this.#findMethod();
      // Another tab may have been faster.
      if (method === methodInUse() || this.powersync.closed) return;
      isWithoutSockets$.set(method === HTTP);
      await this.connect();
    } finally {
      this.#isChoosing = false;
    }
  }

  /** Throws while the server is away. One that has just come back, or a change of network, is not taken for a filter. */
  async #findMethod() {
    for (let tries = methodInUse() === HTTP ? 1 : 2; tries > 0; tries--) {
      const { endpoint } = await this.askServer();
      if (await doWebSocketsPass(endpoint)) return WEB_SOCKET;
    }
    return HTTP;
  }

  async noteStatus(status: SyncStatus) {
    const { downloadError, uploadError } = snapshotPowerSyncStatus(status).dataFlowStatus;
    if (this.isDeviceFull$.peek() || ![downloadError, uploadError].some(isStorageFullError)) return;
    this.isDeviceFull$.set(true);
    await this.powersync.disconnect();
  }

  /** Sends what is saved while the sync has stopped. Not again and again: it may not be possible to note that it is sent. */
  async sendWhileFull() {
    if (this.isDeviceFull$.peek() && this.hasPendingUploads()) await this.connector.uploadData(this.powersync);
  }

  async reconnect() {
    if (this.powersync.connecting || this.powersync.connected) return;
    await this.connect();
  }

  async forceReconnect() {
    await this.powersync.disconnect();
    await this.connect();
  }

  /** When the application or the network comes back: an open stream may be dead without knowing it. */
  async reconnectIfStale() {
    if (isTrulyOffline$.peek() || this.powersync.connecting) return;
    if (Date.now() - this.#lastReconnectAt < RECONNECT_DEBOUNCE_MS) return;
    this.#lastReconnectAt = Date.now();
    if (this.isDeviceFull$.peek()) return this.sendWhileFull();
    await (this.powersync.connected ? this.forceReconnect() : this.reconnect());
  }

  /** Called periodically: replaces a stream that has been silent for too long. */
  async reconnectIfStreamStalled() {
    if (isTrulyOffline$.peek()) return;
    const { lastSyncedAt, dataFlowStatus } = snapshotPowerSyncStatus(this.powersync.currentStatus);
    if (!lastSyncedAt) return;
    const { uploadStallMs, readerStallMs, debounceMs } = livenessThresholds();
    const silentMs = Date.now() - lastSyncedAt.getTime();
    // A running upload isn't stalled: it may take minutes, and the engine closes no stream before its end.
    const isWaiting = this.hasPendingUploads() && !dataFlowStatus.uploading;
    const isDue = silentMs > readerStallMs || (isWaiting && silentMs > uploadStallMs);
    if (!isDue || Date.now() - this.#lastReconnectAt < debounceMs) return;
    this.#lastReconnectAt = Date.now();
    await this.forceReconnect();
  }
}
