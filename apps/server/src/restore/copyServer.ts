import { randomUUID } from 'node:crypto';
import { existsSync } from 'node:fs';
import { copyFile, mkdir, open, readdir, realpath, rename, rm, stat, writeFile } from 'node:fs/promises';
import { basename, dirname, join, relative, sep } from 'node:path';
import Database from 'better-sqlite3';
import { ifThere } from '../store/ifThere.ts';

const DATABASE = 'quorvelane.db';
/** The folders of files whose content never changes, and which names their files have once they are whole. */
const LASTING: readonly (readonly [folder: string, names: RegExp])[] = [
  [join('objects', 'whole'), /(?<!\.new)$/],
  ['backups', /^[\da-f-]{36}\.zip$/],
];
/** Those that a database names. */
const LASTING_FILES = `
  select 'objects/whole/' || key from objects
  union all select 'backups/' || id || '.zip' from backup_records where download_available
`;
/** Begins the names of all that is not yet there whole. */
const UNFINISHED = 'unfinished-copy-';
/** The name of the value by which the server learns that it was started with a copy, and of which time. */
export const COPIED_AT = 'copied_at';

/** Its message tells whoever wants the copy what to do. */
export class NoCopy extends Error {}

/** Whether a copy was broken off there before there was a whole one. A server would begin it as an empty clinic. */
export const isHalfCopy = (folder: string): boolean =>
  existsSync(join(folder, `${UNFINISHED}here`)) && !existsSync(join(folder, DATABASE));

const isWithin = (folder: string, other: string) => !relative(other, folder).startsWith('..');

const sync = async (path: string) => {
  // On Windows, folders can't be opened.
  if (process.platform === 'win32') return;
  const opened = await open(path);
  await opened.sync().finally(() => opened.close());
};

/** The paths of all lasting files of a server or its copy, as seen from its folder. */
const listFiles = async (dataDir: string): Promise<string[]> => {
  const lists = LASTING.map(async ([folder, names]) => {
    const from = join(dataDir, folder);
    const entries = (await ifThere(readdir(from, { recursive: true, withFileTypes: true }))) ?? [];
    const files = entries.filter((entry) => entry.isFile());
    const paths = files.map((entry) => relative(from, join(entry.parentPath, entry.name)));
    return paths.filter((path) => names.test(path)).map((path) => join(folder, path));
  });
  return (await Promise.all(lists)).flat();
};

/** A file has its name only once it is there whole, also after a power cut. */
const copyWhole = async (from: string, folder: string, name: string) => {
  const unfinished = join(folder, `${UNFINISHED}${randomUUID()}`);
  try {
    await copyFile(from, unfinished);
    const copied = await open(unfinished, 'r+');
    try {
      await copied.chmod(0o600);
      await copied.sync();
    } finally {
      await copied.close();
    }
    await rename(unfinished, join(folder, name));
  } finally {
    await rm(unfinished, { force: true });
  }
};

const removeUnfinished = async (folder: string) => {
  for (const name of await readdir(folder)) if (name.startsWith(UNFINISHED)) await rm(join(folder, name));
};

const readDatabaseId = (sqlite: Database.Database) =>
  sqlite.prepare("select value from server_values where name = 'database_id'").pluck().get();

/** Only an earlier copy of the same data may be replaced. */
const demandOwnPlace = (target: string, databaseId: unknown) => {
  const earlier = join(target, DATABASE);
  if (existsSync(`${earlier}-wal`)) {
    throw new NoCopy(`A server works with the data in ${target}, or was broken off there. Name another folder.`);
  }
  if (!existsSync(earlier)) return;
  const sqlite = new Database(earlier);
  try {
    if (readDatabaseId(sqlite) === databaseId) return;
  } finally {
    sqlite.close();
  }
  throw new NoCopy(`There is the data of another server in ${target}. Name another folder.`);
};

/** Copies the database as it is at this moment, while others write, and makes sure that the copy can be read. */
const copyDatabase = async (source: Database.Database, path: string) => {
  // SQLite would let everybody read it.
  await writeFile(path, '', { mode: 0o600 });
  const copiedAt = new Date().toISOString();
  // In one step: after each, SQLite begins anew if the server has written something.
  await source.backup(path, { progress: ({ totalPages }) => totalPages + 1 });
  const copy = new Database(path);
  try {
    // In one file, without the log that the server writes beside it.
    copy.pragma('journal_mode = DELETE');
    copy.prepare('insert or replace into server_values values (?, ?)').run(COPIED_AT, copiedAt);
    const found = copy.pragma('quick_check(1)', { simple: true });
    if (found !== 'ok') throw new NoCopy(`The database is damaged: ${found}. Keep the last copy.`);
    const paths = copy.prepare<[], string>(LASTING_FILES).pluck().all();
    return new Set(paths.map((path) => path.split('/').join(sep)));
  } finally {
    copy.close();
  }
};

/**
 * Copies a server's data to a folder that can take the place of its own, while people work. Of photos, papers and the
 * clinics' own copies, only those come that an earlier copy there lacks: their content never changes.
 *
 * The database comes first, so that its files are there, and gets its name last: until then the earlier copy remains
 * whole, with all its files.
 */
export const copyServer = async (dataDir: string, target: string): Promise<{ files: number; newFiles: number }> => {
  if (!existsSync(join(dataDir, DATABASE))) throw new NoCopy(`No server has run in ${dataDir} yet.`);
  if (!existsSync(dirname(target))) throw new NoCopy(`There is no folder ${dirname(target)}. Is its disk connected?`);
  const from = await realpath(dataDir);
  const to = existsSync(target) ? await realpath(target) : join(await realpath(dirname(target)), basename(target));
  if (isWithin(to, from) || isWithin(from, to)) {
    throw new NoCopy(`${target} and the data in ${dataDir} would be lost together. Name another folder.`);
  }
  if (!existsSync(to)) await mkdir(to, { mode: 0o700 });

  const source = new Database(join(from, DATABASE), { readonly: true });
  const unfinished = join(to, `${UNFINISHED}${randomUUID()}.db`);
  try {
    demandOwnPlace(to, readDatabaseId(source));
    await removeUnfinished(to);
    await writeFile(join(to, `${UNFINISHED}here`), '', { mode: 0o600 });
    const known = await copyDatabase(source, unfinished);

    const wanted = await listFiles(from);
    const there = new Set(await listFiles(to));
    let newFiles = 0;
    for (const file of wanted) {
      const [original, copy] = [join(from, file), join(to, file)];
      const size = (await ifThere(stat(original)))?.size;
      if (size === undefined) continue; // Deleted meanwhile.
      if (there.has(file) && (await stat(copy)).size === size) continue;
      await mkdir(dirname(copy), { recursive: true, mode: 0o700 });
      try {
        await copyWhole(original, to, file);
        newFiles++;
      } catch (error) {
        if (existsSync(original)) throw error;
      }
    }
    // What whoever runs the server keeps beside the database, such as exchange rates.
    for (const entry of await readdir(from, { withFileTypes: true })) {
      if (entry.isFile() && !entry.name.startsWith(DATABASE)) {
        await copyWhole(join(from, entry.name), to, entry.name);
      }
    }

    await rename(unfinished, join(to, DATABASE));
    await sync(to);
    const needed = new Set(wanted);
    for (const file of there) if (!needed.has(file) && !known.has(file)) await rm(join(to, file), { force: true });
    await removeUnfinished(to);
    return { files: wanted.length, newFiles };
  } finally {
    source.close();
    for (const path of [unfinished, `${unfinished}-journal`]) await rm(path, { force: true });
  }
};
