/*
 * Keeps files by key in a folder below the document directory, or below another place given to the
 * constructor. New content goes first to a neighbour whose name ends in the suffix, and only a
 * move gives it the wanted name, so a reader by key meets the former file or the finished one. The
 * functions outside the class work out addresses in the document directory from a root and a key,
 * without an instance.
 */
import { Directory, File, Paths } from 'expo-file-system';
import { segmentsOf } from './segmentsOf';
import type { FileSystem } from './UserFiles';

/** The suffix of files that are still being written. */
export const UNFINISHED = '~';

export const nativeCacheUri = (root: string, key: string): string =>
  new File(Paths.document, root, ...segmentsOf(key)).uri;

export const toPath = (uri: string): string => decodeURIComponent(uri.replace(/^file:\/\//, ''));

export const nativeCachePath = (root: string, key: string): string => toPath(nativeCacheUri(root, key));

export const ensureCollectionDirectory = (root: string, collection: string): void =>
  new Directory(Paths.document, root, collection).create({ intermediates: true, idempotent: true });

/** The files below one folder of the application's own. */
export class NativeFileSystem implements FileSystem {
  readonly #root: Directory;

  constructor(root: string, place: Directory = Paths.document) {
    this.#root = new Directory(place, ...segmentsOf(root));
  }

  #file(key: string) {
    return new File(this.#root, ...segmentsOf(key));
  }

  /** A temporary file beside the wanted one, and a function that gives it the wanted name. */
  #begin(key: string) {
    const file = this.#file(key);
    // The key `a/b` needs the folder `a`, which may not be there before the first write.
    file.parentDirectory.create({ intermediates: true, idempotent: true });
    const unfinished = new File(`${file.uri}${UNFINISHED}`);
    return { unfinished, finish: () => unfinished.move(file, { overwrite: true }) };
  }

  path(key: string) {
    return toPath(this.#file(key).uri);
  }

  async stat(key: string) {
    const file = this.#file(key);
    return file.exists ? { size: file.size ?? 0 } : null;
  }

  async uri(key: string) {
    const file = this.#file(key);
    return file.exists ? file.uri : null;
  }

  async readable(key: string) {
    return this.#file(key).readableStream();
  }

  async writable(key: string) {
    const { unfinished, finish } = this.#begin(key);
    unfinished.create({ overwrite: true });
    const writer = unfinished.writableStream().getWriter();
    return new WritableStream<Uint8Array>({
      write: (chunk) => writer.write(chunk),
      // The move must wait until the writer has closed, or the wanted name could stand for a file
      // that lacks its last bytes.
      close: async () => {
        await writer.close();
        await finish();
      },
      abort: async (reason) => {
        await writer.abort(reason);
        unfinished.delete();
      },
    });
  }

  async copyFrom(key: string, source: string) {
    const { unfinished, finish } = this.#begin(key);
    await new File(source).copy(unfinished, { overwrite: true });
    await finish();
    return this.#file(key).size ?? 0;
  }

  async remove(key: string) {
    const file = this.#file(key);
    if (file.exists) file.delete();
  }

  /**
   * Folders count as entries too, and a folder that doesn't exist gives an empty list. With the
   * prefix `a`, the file `b` comes back as the key `a/b`.
   */
  async list(prefix = '') {
    const folder = new Directory(this.#root, ...segmentsOf(prefix));
    if (!folder.exists) return [];
    return folder
      .list()
      .filter(({ name }) => !name.endsWith(UNFINISHED))
      .map(({ name }) => (prefix ? `${prefix}/${name}` : name));
  }
}
