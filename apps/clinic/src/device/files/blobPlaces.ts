import { revokeAddress } from './blobAddresses';
import type { UserDatabase } from './openUserDatabase';

export type FileStore = 'attachments' | 'renditions';

/*
 * The paths by which `device/transfers` names files in a browser. Each begins with the number of an opened database, so
 * a file that arrives after that database was closed is refused.
 */
const opened: UserDatabase[] = [];

export const pathIn = (database: UserDatabase, store: FileStore, key: string): string => {
  if (!opened.includes(database)) opened.push(database);
  return `${opened.indexOf(database)}/${store}/${key}`;
};

const placeOf = (path: string) => {
  const [number, store, ...segments] = path.split('/');
  const database = opened[Number(number)];
  if (!database) throw new Error(`No place of a file: ${path}`);
  return { database, store: store as FileStore, key: segments.join('/') };
};

export const readBlob = async (database: UserDatabase, store: FileStore, key: string): Promise<Blob | null> =>
  (await database.run<Blob | undefined>(store, 'readonly', (files) => files.get(key))) ?? null;

export const readPlace = async (path: string): Promise<Blob> => {
  const { database, store, key } = placeOf(path);
  const blob = await readBlob(database, store, key);
  if (!blob) throw new Error(`There is no file ${key}`);
  return blob;
};

export const writePlace = async (path: string, blob: Blob): Promise<void> => {
  const { database, store, key } = placeOf(path);
  await database.run(store, 'readwrite', (files) => files.put(blob, key));
  revokeAddress(database.name, `${store}/${key}`);
  database.announce(store, key);
};
