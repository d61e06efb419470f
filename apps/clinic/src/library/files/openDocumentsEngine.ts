/*
 * Connects the documents engine to an open data system and to the services of the device. Most of
 * what it passes on are functions, so the engine sees the present state of connection, session,
 * ban and flags whenever it asks. Two kinds of events flow back to it: the chance to resume
 * transfers, and changes to the files table. The abort signals that the engine hands over end
 * these subscriptions.
 */
import { observable } from '@legendapp/state';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import type { UserFiles } from '#/device/files';
import { runInOneTab } from '#/device/tabs';
import { backgroundDownloader, cloudUploader, ongoingNotifications } from '#/device/transfers';
import { trpc } from '../api/trpc';
import { protectChanges } from '../data/protectChanges';
import type { SystemStatus } from '../data/syncStatus';
import { isTransferNotificationActionsEnabled$ } from '../flags/featureFlags';
import { isTrulyOffline$ } from '../session/offline';
import { sessionExpired$ } from '../session/state';
import { createBuildBanQuery } from '../user/queries';
import { createDocumentsEngine } from './createDocumentsEngine';
import { createTrpcDownloadsApi } from './downloads/createTrpcDownloadsApi';
import { createTrpcUploadsApi } from './uploads/createTrpcUploadsApi';

/** The part of the `PowerSyncSystem` that the engine needs. */
type System = {
  readonly db: Kysely<ClinicDatabase>;
  readonly files: UserFiles;
  readonly changeCount: number;
  readonly currentStatus: SystemStatus;
  listenToStatusChange(listener: (status: SystemStatus) => void, signal: AbortSignal): void;
  watch(
    sql: string,
    parameters: [],
    handler: { onResult: () => void },
    options: { signal: AbortSignal; tables: string[]; since?: number },
  ): Promise<void>;
};

/**
 * An expired session counts as being offline, so signing in again is a return like any other.
 */
const isOnline$ = observable(() => !isTrulyOffline$.get() && !sessionExpired$.get());

/**
 * Calls the listener when the device comes back online or when the data system connects again.
 * Both can happen for one return, so the listener must bear being called twice in a row.
 */
const onReturn = (system: System, listener: () => void, signal: AbortSignal) => {
  const stop = isOnline$.onChange(({ value }) => value && listener());
  signal.addEventListener('abort', stop);
  // Status changes can concern other things than the connection. Comparing with the last known
  // state lets only the step from disconnected to connected through.
  let wasConnected = system.currentStatus.connected;
  system.listenToStatusChange(({ connected }) => {
    if (connected && !wasConnected) listener();
    wasConnected = connected;
  }, signal);
};

/**
 * Whether the user is banned. Transfers rest meanwhile: after enough refusals they would be given up, and stay so when
 * the ban is lifted.
 */
const followBan = (system: System, userId: string) => {
  // Stays false until `follow` has been called and a first look has finished.
  let isBanned = false;
  const follow = (whenLifted: () => void, signal: AbortSignal) => {
    const look = async () => {
      const wasBanned = isBanned;
      // Any row found means a ban. If the query fails, the last known state stands, as the error
      // is dropped by the caller of `look`.
      isBanned = (await createBuildBanQuery(userId)(system.db).execute()).length > 0;
      // Only the end of a ban is reported. Its beginning needs no call, because `isBanned` is
      // asked anew each time.
      if (wasBanned && !isBanned) whenLifted();
    };
    void system.watch('', [], { onResult: () => void look().catch(() => {}) }, { signal, tables: ['user_bans'] });
  };
  return { isBanned: () => isBanned, follow };
};

/** The documents engine of an open data system, with the services of this device. */
export const openDocumentsEngine = (system: System, userId: string) => {
  const ban = followBan(system, userId);
  return createDocumentsEngine(system.db, userId, {
    files: system.files,
    uploader: cloudUploader,
    downloader: backgroundDownloader,
    notifications: ongoingNotifications,
    // `peek` reads the value without subscribing to it, and as this happens at each call, a flag
    // that changes while the engine is open takes effect.
    areTransferActionsEnabled: () => isTransferNotificationActionsEnabled$.peek(),
    uploads: createTrpcUploadsApi(trpc),
    downloads: createTrpcDownloadsApi(trpc),
    // To the engine a ban looks like being offline, which is what makes transfers rest.
    isOnline: () => isOnline$.peek() && !ban.isBanned(),
    isFirstSyncCompleted: () => system.currentStatus.isFirstSyncCompleted,
    onReturn: (listener, signal) => {
      onReturn(system, listener, signal);
      // The same listener serves the lifting of a ban, so transfers that rested can go on at once.
      // This call also starts the watching that keeps `ban.isBanned()` up to date.
      ban.follow(listener, signal);
    },
    onFilesChange: (listener, signal) =>
      void system.watch('', [], { onResult: listener }, { signal, tables: ['files'], since: system.changeCount }),
    protectChanges,
    runInOneTab,
  });
};
