import { open } from '@op-engineering/op-sqlite';
import { PowerSyncDatabase } from '@powersync/react-native';
import { fetch } from 'expo/fetch';
import { answerInTime } from './answerInTime';
import type { CanKeepDatabases, CreateDatabase, ProtectDatabases, RemoveDatabase } from './Database';

/** SQLite's files beside the database. They outlive one that could not be opened, with the latest rows in them. */
const COMPANIONS = ['-wal', '-shm', '-journal'];

const fetchInTime = answerInTime((address, request) => fetch(address, request as never));

/**
 * SQLite comes with full-text search only where `op-sqlite` in a package.json asks for it: Android's build reads the
 * one of this application, that of iOS the one beside `node_modules`.
 */
export const createDatabase: CreateDatabase = async ({ schema, fileName, logger }) =>
  new PowerSyncDatabase({
    schema,
    database: { dbFilename: fileName },
    logger,
    remote: {
      fetchImplementation: { supportsStreams: true, run: ({ resource, request }) => fetchInTime(resource, request) },
    },
  });

export const removeDatabase: RemoveDatabase = async (fileName) => {
  for (const suffix of ['', ...COMPANIONS]) open({ name: `${fileName}${suffix}` }).delete();
};

export const canKeepDatabases: CanKeepDatabases = async () => true;

/** Phones clear nothing away by themselves. */
export const protectDatabases: ProtectDatabases = async () => {};
