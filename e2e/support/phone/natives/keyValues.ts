/*
 * Keeps the application's key-value stores in one SQLite file and offers them the way Nitro's
 * native objects are reached. Installing puts a proxy on the global object; through it the library
 * creates the factory by name, and the factory opens stores by their id. All stores share one
 * table and its prepared statements, and are told apart by the store column.
 */
import { join } from 'node:path';
import Database from 'better-sqlite3';
import { type Host, type Members, makeModule, silent } from './host.ts';

type Kind = 'string' | 'number' | 'boolean' | 'object';
type Value = string | number | boolean | ArrayBuffer;

/** MMKV's stores: each value is kept at once, also if the process is killed right after. */
const openValues = ({ folder }: Host) => {
  const sqlite = new Database(join(folder, 'values.db'));
  sqlite.pragma('journal_mode = wal');
  // Writes are handed to the operating system without waiting for the disk, which is enough to
  // outlive a killed process.
  sqlite.pragma('synchronous = off');
  // The columns have no type, so numbers, texts and blobs come back as they were put in. The
  // primary key leaves one row per store and key, even when a value of another kind replaces the
  // old one.
  sqlite.exec('create table if not exists pairs (store, key, kind, value, primary key (store, key))');
  const set = sqlite.prepare('insert or replace into pairs values (?, ?, ?, ?)');
  const get = sqlite.prepare('select value from pairs where store = ? and key = ? and kind = ?').pluck();
  const keys = sqlite.prepare('select key from pairs where store = ? order by key').pluck();
  const remove = sqlite.prepare('delete from pairs where store = ? and key = ?');
  const clear = sqlite.prepare('delete from pairs where store = ?');

  return (store: string): Members => {
    // The kind must match as well: a key saved as a number gives undefined when read as a string.
    const read = (kind: Kind) => (key: string) => get.get(store, key, kind) ?? undefined;
    const allKeys = () => keys.all(store) as string[];
    return {
      id: store,
      // SQLite's binding takes no booleans or bare ArrayBuffers, so true is stored as 1 and a
      // buffer as a blob; the kind column remembers which it was.
      set: (key: string, value: Value) =>
        void set.run(
          store,
          key,
          typeof value,
          typeof value === 'object' ? Buffer.from(value) : typeof value === 'boolean' ? Number(value) : value,
        ),
      getString: read('string'),
      getNumber: read('number'),
      getBoolean: (key: string) => {
        const value = read('boolean')(key);
        return value === undefined ? undefined : value === 1;
      },
      getBuffer: (key: string) => {
        const value = read('object')(key) as Buffer | undefined;
        // Copies the bytes, since a Buffer may be a window into a larger piece of memory whose
        // whole buffer would be handed out.
        return value && new Uint8Array(value).buffer;
      },
      contains: (key: string) => allKeys().includes(key),
      // Tells whether there was such a key.
      remove: (key: string) => remove.run(store, key).changes > 0,
      getAllKeys: allKeys,
      clearAll: () => void clear.run(store),
      addOnValueChangedListener: () => silent('remove'),
      ...silent('trim', 'checkContentChanged'),
    };
  };
};

/** Nitro gives out native objects by their names; MMKV is the only library that has some. */
export const keyValueModules = (host: Host): Record<string, Members> => {
  const openStore = openValues(host);
  const objects: Record<string, Members> = {
    MMKVFactory: {
      defaultMMKVInstanceId: 'mmkv.default',
      createMMKV: ({ id }: { id: string }) => makeModule(host, 'MMKV', openStore(id)),
      ...silent('initializeMMKV'),
    },
    MMKVPlatformContext: { getBaseDirectory: () => host.folder, getAppGroupDirectory: () => undefined },
  };
  const nitro: Members = {
    version: '0.37.2',
    buildType: 'release',
    // An unknown name gives an object without members, so that the first use of it is reported by
    // makeModule.
    createHybridObject: (name: string) => makeModule(host, name, objects[name] ?? {}),
    isHybridObject: () => false,
    hasHybridObject: (name: string) => name in objects,
    box: (object: unknown) => ({ unbox: () => object }),
  };
  return {
    NitroModules: {
      install: () => {
        host.global.NitroModulesProxy = makeModule(host, 'NitroModulesProxy', nitro);
      },
    },
  };
};
