/** How much of the log is held back, so that it is one write. */
const MOST_BYTES = 1_048_576;

/** @typedef {Pick<FileSystemSyncAccessHandle, 'write'>} Log */

/** Reuses memory for database pages: allocating it for each page takes ten times as long as writing the page. */
export class PageMemory {
  #page = new Uint8Array(0);
  #frames = new Uint8Array(0);
  #start = 0;
  #length = 0;

  /** Valid until the next call: whoever borrows it copies the page at once. @param {number} size */
  lend(size) {
    if (this.#page.length !== size) this.#page = new Uint8Array(size);
    return this.#page;
  }

  /**
   * Adds to the end of the log, of which several pages are stored at once: the browser takes as long for each write as
   * for 16 kB. Unlike in a `GatheredFile`, what can't be stored stays here until `drop`: the log must have no gaps.
   * Returns how many bytes were added.
   *
   * @param {Log} log
   * @param {number} at
   * @param {ArrayBufferView[]} parts
   */
  add(log, at, ...parts) {
    const size = parts.reduce((sum, { byteLength }) => sum + byteLength, 0);
    if (this.#length + size > MOST_BYTES) this.store(log);
    if (this.#length === 0) this.#start = at;
    if (this.#frames.length === 0) this.#frames = new Uint8Array(MOST_BYTES);
    for (const { buffer, byteOffset, byteLength } of parts) {
      this.#frames.set(new Uint8Array(buffer, byteOffset, byteLength), this.#length);
      this.#length += byteLength;
    }
    return size;
  }

  /** @param {Log} log */
  store(log) {
    if (this.#length === 0) return;
    const stored = log.write(this.#frames.subarray(0, this.#length), { at: this.#start });
    if (stored !== this.#length) throw new Error('The storage is full');
    this.#length = 0;
  }

  /** A page that is not stored yet, valid until the next call; otherwise nothing. @param {number} at @param {number} size */
  find(at, size) {
    const start = at - this.#start;
    return start >= 0 && start < this.#length ? this.#frames.subarray(start, start + size) : undefined;
  }

  drop() {
    this.#length = 0;
  }
}
