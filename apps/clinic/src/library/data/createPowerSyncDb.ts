import { LogLevels, type PowerSyncLogger, type Schema } from '@powersync/common';
import { createDatabase } from '#/device/database';
import { outlastFullDisk } from './outlastFullDisk';

/** Each user has a database file of their own, since several people may share a device. */
export const databaseFileName = (userId: string) => `quorvelane-${userId}.db`;

export const createPowerSyncLogger = (): PowerSyncLogger => ({
  log: ({ level, message, error }) => {
    if (level < LogLevels.warn) return;
    console.warn(`[PowerSync] ${message}`, ...(error === undefined ? [] : [error]));
  },
});

/** The database object of a user, not yet opened. */
export const createPowerSyncDb = async (schema: Schema, userId: string) => {
  const powersync = await createDatabase({
    schema,
    fileName: databaseFileName(userId),
    logger: createPowerSyncLogger(),
  });
  outlastFullDisk(powersync.database);
  return powersync;
};
