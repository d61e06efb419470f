/*
 * Opens a user's files and small texts over one IndexedDB database, and wipes them by that
 * database's name. File writes go through `writePlace` and removals through a batching remover;
 * both revoke the file's object URL and tell other tabs, but only after their transaction is
 * complete. The services of one opening share the database, so closing it ends them together.
 */
import { readAddress } from '../pickFile/describeFile';
import { attachmentsRootFor } from './attachmentsRootFor';
import { addressOf, revokeAddress, revokeAllAddresses } from './blobAddresses';
import { type FileStore, pathIn, readBlob, readPlace, writePlace } from './blobPlaces';
import { openUserDatabase, removeUserDatabase, type UserDatabase } from './openUserDatabase';
import { segmentsOf } from './segmentsOf';
import type { FileSystem, OpenUserFiles, PurgeAttachmentsForUser, TextStore } from './UserFiles';

export type { FileSystem, TextStore, UserFiles } from './UserFiles';

/*
 * All that a user's engine keeps in a browser lies in one IndexedDB database: files are blobs there, which browsers
 * keep on the disk. A file is there whole or not at all, and one deletion removes everything. The private file system
 * took twenty times as long for a large file.
 */

/** Removes files in batches, one transaction for each: with one for every file, a thousand of them take a minute. */
const makeRemover = (database: UserDatabase, store: FileStore) => {
  type Removal = { names: string[]; done: Promise<void> };
  // The batch that still takes names. Callers that join it share one promise, so they succeed or
  // fail together.
  let next: Removal | undefined;

  const begin = (): Removal => {
    const names: string[] = [];
    // Runs when the deletions are requested, and again when the run settles, because a database
    // that can't be opened never gets to the requests. The comparison keeps the second call from
    // dropping a newer batch.
    const close = () => {
      if (next?.names === names) next = undefined;
    };
    const removed = database.run(store, 'readwrite', (files) => {
      close();
      // `run` waits for its connection before it calls this, so the first name is already in the
      // list. The last request can stand for all, as the promise waits for the whole transaction.
      return names.map((name) => files.delete(name)).at(-1) as IDBRequest<undefined>;
    });
    const announce = () => {
      for (const name of names) {
        revokeAddress(database.name, `${store}/${name}`);
        database.announce(store, name);
      }
    };
    return { names, done: removed.finally(close).then(announce) };
  };

  return (name: string) => {
    next ??= begin();
    next.names.push(name);
    return next.done;
  };
};

const makeFileSystem = (database: UserDatabase, store: FileStore): FileSystem => {
  const remove = makeRemover(database, store);
  const nameOf = (key: string) => segmentsOf(key).join('/');
  const path = (key: string) => pathIn(database, store, nameOf(key));
  return {
    path,
    stat: async (key) => {
      const blob = await readBlob(database, store, nameOf(key));
      return blob && { size: blob.size };
    },
    uri: (key) => addressOf(database.name, `${store}/${nameOf(key)}`, () => readBlob(database, store, nameOf(key))),
    readable: async (key) => (await readPlace(path(key))).stream(),
    writable: async (key) => {
      const chunks: Uint8Array<ArrayBuffer>[] = [];
      return new WritableStream<Uint8Array>({
        // Copied, since the writer may use its buffer again. Nothing is stored before the close,
        // so an aborted stream leaves the former file.
        write: (chunk) => void chunks.push(new Uint8Array(chunk)),
        close: () => writePlace(path(key), new Blob(chunks)),
      });
    },
    copyFrom: async (key, source) => {
      const blob = await readAddress(source);
      await writePlace(path(key), blob);
      return blob.size;
    },
    remove: async (key) => remove(nameOf(key)),
    list: async (prefix = '') => {
      const folder = segmentsOf(prefix)
        .map((segment) => `${segment}/`)
        .join('');
      // Keys are sorted as texts: the range from `a/` holds `a/b` and leaves out `ab/c`.
      const below = folder ? IDBKeyRange.bound(folder, `${folder}\uffff`) : undefined;
      const keys = await database.run(store, 'readonly', (files) => files.getAllKeys(below));
      // Below the prefix `a`, both `a/b/c` and `a/b/d` give `b`, which the set then keeps once.
      const names = keys.map((key) => String(key).slice(folder.length).split('/')[0]);
      return [...new Set(names)].map((name) => (prefix ? `${prefix}/${name}` : `${name}`));
    },
  };
};

const makeTextStore = (database: UserDatabase, store: 'transfers' | 'parts'): TextStore => ({
  get: (key) => database.run<string | undefined>(store, 'readonly', (texts) => texts.get(key)),
  entries: async () => {
    // Both requests belong to one transaction and answer in the order of the keys, so the same
    // index finds a key and its text.
    let keys: IDBRequest<IDBValidKey[]> | undefined;
    const all = await database.run<string[]>(store, 'readonly', (texts) => {
      keys = texts.getAllKeys();
      return texts.getAll();
    });
    return all.map((text, index) => [String(keys?.result[index]), text]);
  },
  update: async (key, change) => {
    let fault: { error: unknown } | undefined;
    let isChanged = false;
    const written = database.run(store, 'readwrite', (texts) => {
      const request = texts.get(key);
      // `change` must work synchronously in here: the transaction would complete during a wait,
      // and another tab could write between the read and the write.
      request.onsuccess = () => {
        try {
          const text = change(request.result);
          isChanged = text !== request.result;
          if (text === undefined) texts.delete(key);
          else if (isChanged) texts.put(text, key);
        } catch (error) {
          // Aborting makes the run reject with an error of its own, so the one that `change` threw
          // is kept for the caller.
          fault = { error };
          texts.transaction.abort();
        }
      };
      return request;
    });
    await written.catch((error) => {
      throw fault ? fault.error : error;
    });
    if (isChanged) database.announce(store, key);
  },
  onOtherTabsChange: (listener) => database.onOtherTabsChange(store, listener),
});

export const openUserFiles: OpenUserFiles = (userId) => {
  // When another tab changes a file, its address here is dropped, and the next `uri` reads the new
  // blob.
  const database = openUserDatabase(attachmentsRootFor(userId), (place) => revokeAddress(database.name, place));
  return {
    attachments: makeFileSystem(database, 'attachments'),
    renditions: makeFileSystem(database, 'renditions'),
    staging: null,
    transfers: makeTextStore(database, 'transfers'),
    parts: makeTextStore(database, 'parts'),
    freeSpace: async () => {
      const { quota, usage } = (await navigator.storage?.estimate?.()) ?? {};
      // Both figures are estimates: a usage of 120 against a quota of 100 gives 0, not -20.
      return quota === undefined || usage === undefined ? null : Math.max(0, quota - usage);
    },
    close: async () => database.close(),
  };
};

export const purgeAttachmentsForUser: PurgeAttachmentsForUser = async (userId) => {
  const name = attachmentsRootFor(userId);
  // Comes before the removal, so pages drop their addresses even if the database can't be removed.
  revokeAllAddresses(name);
  try {
    return { filesRemoved: await removeUserDatabase(name), failed: [] };
  } catch {
    return { filesRemoved: 0, failed: ['files'] };
  }
};
