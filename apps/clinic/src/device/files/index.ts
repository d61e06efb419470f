import { APP_COLLECTIONS } from '@quorvelane/domain/fileCollections';
import { Directory, Paths } from 'expo-file-system';
import { createMMKV } from 'react-native-mmkv';
import { attachmentsRootFor, PART_STORE, TRANSFER_STORE, userScopedStoreName } from './attachmentsRootFor';
import { closable } from './closable';
import { ensureCollectionDirectory, NativeFileSystem } from './NativeFileSystem';
import type { OpenUserFiles, PurgeAttachmentsForUser, TextStore } from './UserFiles';

export type { FileSystem, TextStore, UserFiles } from './UserFiles';

/*
 * On a phone, files lie in a folder of each user, and texts in stores of their own. What can be made anew, as smaller
 * pictures, lies in the cache directory, which the system may empty.
 */

const STAGING = 'share-staging';

const openStore = (base: string, userId: string) => createMMKV({ id: userScopedStoreName(base, userId) });

const makeTextStore = (base: string, userId: string): TextStore => {
  const store = openStore(base, userId);
  return {
    get: async (key) => store.getString(key),
    entries: async () => store.getAllKeys().map((key) => [key, store.getString(key) ?? '']),
    update: async (key, change) => {
      const text = change(store.getString(key));
      if (text === undefined) store.remove(key);
      else store.set(key, text);
    },
    onOtherTabsChange: () => () => {},
  };
};

export const openUserFiles: OpenUserFiles = (userId) => {
  const root = attachmentsRootFor(userId);
  for (const collection of Object.keys(APP_COLLECTIONS)) ensureCollectionDirectory(root, collection);
  return closable({
    attachments: new NativeFileSystem(root),
    renditions: new NativeFileSystem(`${root}/renditions`, Paths.cache),
    staging: new NativeFileSystem(STAGING, Paths.cache),
    transfers: makeTextStore(TRANSFER_STORE, userId),
    parts: makeTextStore(PART_STORE, userId),
    freeSpace: async () => Paths.availableDiskSpace,
  });
};

export const purgeAttachmentsForUser: PurgeAttachmentsForUser = async (userId) => {
  const root = attachmentsRootFor(userId);
  const removeFolder = (place: Directory, name = root) => {
    const folder = new Directory(place, name);
    if (!folder.exists) return 0;
    const { length } = folder.list();
    folder.delete();
    return length;
  };
  const steps: Record<string, () => number | void | Promise<void>> = {
    // First: what goes on without the application would write a file back. Files are read at every start, which needn't
    // wait for what moves them.
    tasks: async () => (await import('../transfers/stopTransfersBelow')).stopTransfersBelow(root),
    files: () => removeFolder(Paths.document),
    renditions: () => removeFolder(Paths.cache),
    staged: () => removeFolder(Paths.cache, STAGING),
    transfers: () => openStore(TRANSFER_STORE, userId).clearAll(),
    parts: () => openStore(PART_STORE, userId).clearAll(),
  };
  let filesRemoved = 0;
  const failed: string[] = [];
  for (const [name, run] of Object.entries(steps)) {
    try {
      filesRemoved += (await run()) ?? 0;
    } catch {
      failed.push(name);
    }
  }
  return { filesRemoved, failed };
};
