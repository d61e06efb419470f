import { LogLevels, type PowerSyncLogger, type Schema } from '@powersync/common';
import { createDatabase } from '#/device/database';

/** Each user has a database file of their own, since several people may share a device. */
export const databaseFileName = (userId: string) => `quorvelane-${userId}.db`;

export const createPowerSyncLogger = (): PowerSyncLogger => ({
  log: ({ level, message, error }) => {
    if (level < LogLevels.warn) return;
    console.warn(`[PowerSync] ${message}`, ...(error === undefined ? [] : [error]));
  },
});

/** The database object of a user, not yet opened. */
export const createPowerSyncDb = (schema: Schema, userId: string) =>
  createDatabase({ schema, fileName: databaseFileName(userId), logger: createPowerSyncLogger() });
