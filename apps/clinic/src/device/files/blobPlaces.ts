import { takeAddressBack } from './blobAddresses';
import type { UserDatabase } from './openUserDatabase';

export type FileStore = 'attachments' | 'renditions';

/*
 * How `device/transfers` names files in a browser: by the opening of the database that they belong to. What it still
 * brings after that was closed is refused.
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
  (await database.ask<Blob | undefined>(store, 'readonly', (files) => files.get(key))) ?? null;

export const readPlace = async (path: string): Promise<Blob> => {
  const { database, store, key } = placeOf(path);
  const blob = await readBlob(database, store, key);
  if (!blob) throw new Error(`There is no file ${key}`);
  return blob;
};

export const writePlace = async (path: string, blob: Blob): Promise<void> => {
  const { database, store, key } = placeOf(path);
  await database.ask(store, 'readwrite', (files) => files.put(blob, key));
  takeAddressBack(database.name, `${store}/${key}`);
  database.announce(store, key);
};
