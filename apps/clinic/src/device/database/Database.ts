import type { CommonPowerSyncDatabase, PowerSyncLogger, Schema } from '@powersync/common';

export type DatabaseOptions = { schema: Schema; fileName: string; logger: PowerSyncLogger };

/** Makes the engine's database object; the file is opened by its `init`. */
export type CreateDatabase = (options: DatabaseOptions) => Promise<CommonPowerSyncDatabase>;

/** Removes a closed database with all that the engine keeps beside it. One that is not there counts as removed. */
export type RemoveDatabase = (fileName: string) => Promise<void>;

/** False where no database can be kept at all: a browser's private window, or an old browser. */
export type CanKeepDatabases = () => Promise<boolean>;

/** Asks that databases are not cleared away when the device runs short of space. Some browsers ask the person. */
export type ProtectDatabases = () => Promise<void>;
