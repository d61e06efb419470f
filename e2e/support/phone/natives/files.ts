/*
 * Gives the application files, folders and open handles that work on a real folder of this machine
 * through Node's synchronous calls. Objects are built from file URIs but keep a decoded path, and
 * encode it again whenever a URI is asked for. They hold no content, so each question about
 * existence, size or time goes to the disk anew. The asynchronous variants run the synchronous
 * ones, so their work is done before the promise is handed back, and a failure becomes a
 * rejection.
 */
import {
  appendFileSync,
  closeSync,
  cpSync,
  existsSync,
  fstatSync,
  ftruncateSync,
  mkdirSync,
  openSync,
  readdirSync,
  readFileSync,
  readSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
  writeSync,
} from 'node:fs';
import { basename, dirname, extname, join } from 'node:path';
import type { ShareClass } from './expoCore.ts';
import type { Host, Members } from './host.ts';

/*
 * Expo's file system over a folder. It refuses what Android's refuses: the application's way with files depends on it.
 */

export const pathOf = (uri: string) => decodeURIComponent(uri.replace(/^file:\/\//, '')).replace(/(.)\/$/, '$1');
export const uriOf = (path: string) => `file://${path.split('/').map(encodeURIComponent).join('/')}`;

export const MIME_TYPES: Readonly<Record<string, string>> = {
  '.jpg': 'image/jpeg',
  '.pdf': 'application/pdf',
  '.png': 'image/png',
  '.webp': 'image/webp',
};

type Relocation = { overwrite?: boolean };
type Creation = Relocation & { intermediates?: boolean; idempotent?: boolean };
type Writing = { append?: boolean; encoding?: 'utf8' | 'base64' };

abstract class Entry {
  path: string;
  constructor(uri: string) {
    this.path = pathOf(uri);
  }
  abstract get exists(): boolean;
  validatePath() {}
  /**
   * Null when nothing of the entry's own sort is at the path, because exists tells files from
   * folders in the subclasses.
   */
  get modificationTime() {
    return this.exists ? statSync(this.path).mtimeMs : null;
  }
  get lastModified() {
    return this.modificationTime;
  }
  delete() {
    if (!existsSync(this.path)) throw new Error(`Unable to delete: '${this.path}' does not exist`);
    // Recursive, so a folder goes together with all it contains.
    rmSync(this.path, { recursive: true });
  }
  /**
   * Settles where a copy or move ends up, before anything is touched. A file /a/x.pdf sent to
   * folder /b gives /b/x.pdf. A folder /a gives /b/a if /b exists, but /b itself if it doesn't, so
   * that it takes the new name.
   */
  #targetOf(destination: Entry, { overwrite }: Relocation = {}) {
    const isInside = destination instanceof Folder && (this instanceof StoredFile || destination.exists);
    const target = isInside ? join(destination.path, basename(this.path)) : destination.path;
    // A file sent to a missing folder fails here, since its target is always taken to lie inside
    // that folder.
    if (!existsSync(dirname(target))) throw new Error('Destination folder does not exist');
    if (existsSync(target) && !overwrite) throw new Error('Destination already exists');
    return target;
  }
  copySync(destination: Entry, options?: Relocation) {
    cpSync(this.path, this.#targetOf(destination, options), { recursive: true });
  }
  async copy(destination: Entry, options?: Relocation) {
    this.copySync(destination, options);
  }
  moveSync(destination: Entry, options?: Relocation) {
    const target = this.#targetOf(destination, options);
    renameSync(this.path, target);
    // The object follows what it moved, so later calls work at the new place; after a copy it
    // still stands for the source. The path changes only once the renaming has succeeded.
    this.path = target;
  }
  async move(destination: Entry, options?: Relocation) {
    this.moveSync(destination, options);
  }
  rename(name: string) {
    const target = join(dirname(this.path), name);
    renameSync(this.path, target);
    this.path = target;
  }
}

/**
 * An open file with a position of its own: every read and write names its place explicitly and
 * then advances it by the bytes really handled. The descriptor stays open until close is called.
 */
class Handle {
  readonly #file: number;
  readonly #mode: string;
  place = 0;
  constructor(path: string, mode: string) {
    this.#mode = mode;
    // Neither flag creates a file, so opening a missing one throws. Writing modes use r+ because
    // it keeps the content; only wt empties the file, and wa starts at its end.
    this.#file = openSync(path, mode === 'r' ? 'r' : 'r+');
    if (mode === 'wt') ftruncateSync(this.#file);
    if (mode === 'wa') this.place = this.size;
  }
  get size() {
    return fstatSync(this.#file).size;
  }
  get offset() {
    return this.place;
  }
  set offset(place: number) {
    this.place = place;
  }
  readBytes(length: number) {
    if (this.#mode.startsWith('w')) throw new Error('Cannot read. File opened in write-only mode.');
    // Cuts the request down to what is left: with a size of 10 and a place of 8, asking for 5
    // gives 2 bytes. At or past the end the result is empty.
    const bytes = Buffer.alloc(Math.max(0, Math.min(length, this.size - this.place)));
    this.place += readSync(this.#file, bytes, 0, bytes.length, this.place);
    return bytes;
  }
  writeBytes(bytes: Uint8Array) {
    if (this.#mode === 'r') throw new Error('Cannot write. File opened in read-only mode.');
    this.place += writeSync(this.#file, Buffer.from(bytes), 0, bytes.length, this.place);
  }
  close() {
    closeSync(this.#file);
  }
}

class StoredFile extends Entry {
  get uri() {
    return uriOf(this.path);
  }
  get contentUri() {
    return `content://app.quorvelane.clinic.FileSystemFileProvider${this.path}`;
  }
  /**
   * A folder at the same path doesn't count as this file.
   */
  get exists() {
    return existsSync(this.path) && statSync(this.path).isFile();
  }
  get size() {
    return this.exists ? statSync(this.path).size : null;
  }
  get type() {
    return MIME_TYPES[extname(this.path)] ?? null;
  }
  create({ overwrite, intermediates }: Creation = {}) {
    if (this.exists && !overwrite) throw new Error('Unable to create: file already exists or could not be created');
    // Without intermediates a missing parent folder makes the write below throw.
    if (intermediates) mkdirSync(dirname(this.path), { recursive: true });
    // With overwrite, an existing file is emptied.
    writeFileSync(this.path, '');
  }
  write(content: string | Uint8Array, { append, encoding }: Writing = {}) {
    // Without an encoding a string is stored as UTF-8; with base64 it is decoded first, so the
    // file gets the bytes it stands for.
    const bytes = typeof content === 'string' ? Buffer.from(content, encoding) : Buffer.from(content);
    if (append) appendFileSync(this.path, bytes);
    else writeFileSync(this.path, bytes);
  }
  textSync() {
    return readFileSync(this.path, 'utf8');
  }
  async text() {
    return this.textSync();
  }
  bytesSync() {
    return readFileSync(this.path);
  }
  async bytes() {
    return this.bytesSync();
  }
  base64Sync() {
    return readFileSync(this.path, 'base64');
  }
  async base64() {
    return this.base64Sync();
  }
  info() {
    return { exists: this.exists, uri: this.uri, size: this.size ?? undefined };
  }
  open(mode = 'rw') {
    return new Handle(this.path, mode);
  }
}

class Folder extends Entry {
  get uri() {
    return `${uriOf(this.path)}/`;
  }
  get exists() {
    return existsSync(this.path) && statSync(this.path).isDirectory();
  }
  create({ idempotent, intermediates }: Creation = {}) {
    // Has to come before the check below, which refuses a folder that is already there.
    if (this.exists && idempotent) return;
    if (this.exists) throw new Error('Unable to create: directory already exists or could not be created');
    mkdirSync(this.path, { recursive: intermediates ?? false });
  }
  createFile(name: string) {
    // The joined path is encoded first because the constructor decodes what it is given; a name
    // with a percent sign would otherwise come out changed.
    const file = new StoredFile(uriOf(join(this.path, name)));
    file.create();
    return file;
  }
  createDirectory(name: string) {
    const folder = new Folder(uriOf(join(this.path, name)));
    folder.create();
    return folder;
  }
  listAsRecords() {
    return readdirSync(this.path, { withFileTypes: true }).map((entry) => {
      const uri = uriOf(join(this.path, entry.name));
      // Folders end in a slash here just as in their own uri, so both spellings agree.
      return { isDirectory: entry.isDirectory(), uri: entry.isDirectory() ? `${uri}/` : uri };
    });
  }
}

/** Only an update of the application uses these, which no journey does. */
class Unused {}

export const foldersOf = ({ folder }: Pick<Host, 'folder'>) => ({
  documents: join(folder, 'documents'),
  cache: join(folder, 'cache'),
});

export const fileSystemModule = (host: Host, shareClass: ShareClass): Members => {
  const { documents, cache } = foldersOf(host);
  for (const place of [documents, cache]) mkdirSync(place, { recursive: true });
  // The result isn't needed, but the registration is: open returns a Handle, and shareClass wraps
  // a returned object only if its class is known.
  shareClass(Handle);
  return {
    FileSystemFile: shareClass(StoredFile),
    FileSystemDirectory: shareClass(Folder),
    FileSystemUploadTask: shareClass(Unused),
    FileSystemDownloadTask: shareClass(Unused),
    FileSystemWatcher: shareClass(Unused),
    documentDirectory: `${uriOf(documents)}/`,
    cacheDirectory: `${uriOf(cache)}/`,
    bundleDirectory: 'asset:///',
    appleSharedContainers: undefined,
    totalDiskSpace: 100e9,
    availableDiskSpace: 50e9,
    info: (uri: string) => {
      const path = pathOf(uri);
      return existsSync(path)
        ? { exists: true, isDirectory: statSync(path).isDirectory() }
        : { exists: false, isDirectory: null };
    },
  };
};
