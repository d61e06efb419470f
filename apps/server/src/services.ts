import { join } from 'node:path';
import { type Accounts, makeAccounts } from './auth/accounts.ts';
import { makeBucketStorage } from './objects/bucketStorage.ts';
import { type FolderStorage, makeFolderStorage } from './objects/folderStorage.ts';
import { makeObjects, type Objects } from './objects/objects.ts';
import { completeEarlierMembers } from './onboarding/completeOnboarding.ts';
import { followNames } from './operators/foldedNames.ts';
import { followPlatformRoleTable } from './operators/platformGrants.ts';
import { type Carriers, makeCarriers } from './outbox/carriers.ts';
import { makePostOffice } from './outbox/makePostOffice.ts';
import { makeOutbox, type Outbox } from './outbox/outbox.ts';
import type { PublicSettings } from './publicSettings.ts';
import { serverStarts } from './restore/serverStarts.ts';
import { followRoleTable } from './rights/followRoleTable.ts';
import { makeRows, type Rows } from './store/rows.ts';
import { openStore, type Store } from './store/store.ts';
import { completeEarlierShares } from './sync/upload/completeEarlierShares.ts';

export type Services = {
  store: Store;
  rows: Rows;
  accounts: Accounts;
  outbox: Outbox;
  /** By which messages really leave. Undefined in the demonstration, which only shows them. */
  carriers?: Carriers;
  objects: Objects;
  /** Undefined when files are stored in a bucket. */
  folder?: FolderStorage;
  /** The server's own address, as in http://localhost:3000 */
  origin(): string;
  publicly?: PublicSettings;
};

/** `objectStorage`: the address of a bucket (see `bucketStorage.ts`) that takes the place of the folder for files. */
export const makeServices = (
  dataDir: string,
  origin: () => string,
  objectStorage?: string,
  publicly?: PublicSettings,
): Services => {
  const store = openStore(dataDir);
  // One transaction, so that start-up waits for the disk only once.
  return store.transaction(() => {
    const rows = makeRows(store);
    const accounts = makeAccounts({ store, rows, origin, publicly });
    serverStarts(store);
    followRoleTable(store, rows);
    followPlatformRoleTable(store, rows);
    completeEarlierMembers(store, rows);
    completeEarlierShares({ store, rows });
    followNames(store, rows);
    const storage = objectStorage
      ? { bucket: makeBucketStorage(objectStorage) }
      : { folder: makeFolderStorage(join(dataDir, 'objects'), store) };
    const objects = makeObjects({ store, rows }, storage.bucket ?? storage.folder);
    const carriers = publicly && makeCarriers(publicly);
    const outbox = carriers ? makePostOffice(store, carriers) : makeOutbox(store);
    return { store, rows, accounts, outbox, carriers, objects, folder: storage.folder, origin, publicly };
  });
};
