/*
 * Keeps each account's Drive as folders beside the database file: one for the `subject`, in it one
 * for each file's id, and in that the file under its own name. The folders are the only record, so
 * `listDrive` reads ids and names from them, and size and time from the file itself.
 */
import { mkdir, readdir, rename, rm, stat } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { testIdentities } from '../auth/testIdentities.ts';
import type { Store } from '../store/store.ts';

/** The accounts whose Drive can be used here. */
export const driveAccounts = testIdentities.filter(({ provider }) => provider === 'google');

export type DriveFile = { id: string; name: string; size: number; savedAt: Date };

const folderOf = ({ sqlite }: Store, subject: string) => join(dirname(sqlite.name), 'google-drive', subject);

/**
 * A folder that does not exist yet counts as empty; other failures are thrown.
 */
const namesIn = async (folder: string): Promise<string[]> => {
  try {
    return await readdir(folder);
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') return [];
    throw error;
  }
};

/** Moves a file into an account's Drive, where a person may have several of one name. */
export const saveToDrive = async (
  store: Store,
  subject: string,
  file: { id: string; name: string; path: string },
): Promise<void> => {
  const folder = join(folderOf(store, subject), file.id);
  await mkdir(folder, { recursive: true, mode: 0o700 });
  // Renaming works only within one file system, and keeps the file's `mtime`, which `listDrive`
  // gives as `savedAt`.
  await rename(file.path, join(folder, file.name));
};

/**
 * With `force`, removing what is already gone is no error.
 */
export const removeFromDrive = (store: Store, subject: string, id: string): Promise<void> =>
  rm(join(folderOf(store, subject), id), { recursive: true, force: true });

/** What lies in an account's Drive, the newest first. */
export const listDrive = async (store: Store, subject: string): Promise<(DriveFile & { path: string })[]> => {
  const folder = folderOf(store, subject);
  const files = await Promise.all(
    (await namesIn(folder)).map(async (id) => {
      // Between `mkdir` and `rename` in `saveToDrive` the folder is empty; such an entry is left
      // out.
      const [name] = await namesIn(join(folder, id));
      if (!name) return [];
      const path = join(folder, id, name);
      const { size, mtime } = await stat(path);
      return [{ id, name, path, size, savedAt: mtime }];
    }),
  );
  return files.flat().sort((one, other) => other.savedAt.getTime() - one.savedAt.getTime());
};
