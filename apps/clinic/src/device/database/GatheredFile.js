/**
 * @typedef {Pick<FileSystemSyncAccessHandle, 'read' | 'write' | 'truncate' | 'getSize' | 'flush' | 'close'>} SyncFile
 */

const MOST_BYTES = 1_048_576;

/**
 * Buffers the engine's writes to a file. Browsers pass each call to another thread or process: four bytes take as long
 * there as 16 kB, and the engine makes many small writes for every page that it changes. Consecutive writes are joined
 * until something else is asked of the file. The engine relies on nothing that it has not flushed.
 */
export class GatheredFile {
  #file;
  #undoes;
  #size;
  /** @type {Uint8Array | undefined} */
  #kept;
  #start = 0;
  #length = 0;
  /** A buffered write failed for lack of space, after the engine was told that it had succeeded. */
  #isLost = false;

  /**
   * @param {SyncFile} file
   * @param {boolean} [undoes] whether it is the database's journal: by what is left of it, the next start undoes a save.
   */
  constructor(file, undoes = false) {
    this.#file = file;
    this.#undoes = undoes;
    this.#size = file.getSize();
  }

  #store() {
    if (!this.#kept || this.#length === 0) return;
    const length = this.#length;
    this.#length = 0;
    this.#isLost = true;
    const stored = this.#file.write(this.#kept.subarray(0, length), { at: this.#start });
    if (stored !== length) throw new Error('The storage is full');
    this.#isLost = false;
  }

  /** @param {Uint8Array} bytes @param {{ at: number }} place */
  write(bytes, { at }) {
    if (at !== this.#start + this.#length || this.#length + bytes.length > MOST_BYTES) this.#store();
    if (this.#length === 0) this.#start = at;
    this.#kept ??= new Uint8Array(MOST_BYTES);
    this.#kept.set(bytes, this.#length);
    this.#length += bytes.length;
    this.#size = Math.max(this.#size, at + bytes.length);
    return bytes.length;
  }

  /** @param {Uint8Array} into @param {{ at: number }} place */
  read(into, place) {
    try {
      this.#store();
    } catch {
      // Told below, and only once: the next question gets its answer.
    }
    if (this.#isLost) {
      // The engine would roll back by an incomplete journal. After an error it drops its cache and reads everything
      // anew.
      this.#isLost = false;
      this.#size = this.#file.getSize();
      throw new Error('What was written here is lost');
    }
    return this.#file.read(into, place);
  }

  /** @param {number} size */
  truncate(size) {
    if (size === 0) {
      this.#length = 0;
      this.#isLost = false;
    }
    this.#store();
    this.#file.truncate(size);
    this.#size = size;
    // The engine empties it to end a save, and then counts on that: a power cut must not bring it back.
    if (this.#undoes) this.#file.flush();
  }

  getSize() {
    return this.#size;
  }

  flush() {
    this.#store();
    this.#file.flush();
  }

  close() {
    this.#file.close();
  }
}
