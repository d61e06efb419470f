import { open } from '@op-engineering/op-sqlite';
import { PowerSyncDatabase } from '@powersync/react-native';
import type { CreateDatabase, RemoveDatabase } from './Database';

export const createDatabase: CreateDatabase = ({ schema, fileName, logger }) =>
  new PowerSyncDatabase({ schema, database: { dbFilename: fileName }, logger });

export const removeDatabase: RemoveDatabase = async (fileName) => open({ name: fileName }).delete();
