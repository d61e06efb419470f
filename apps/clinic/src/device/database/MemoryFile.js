/** @typedef {import('./GatheredFile.js').SyncFile} SyncFile */

/**
 * A temporary file of the engine where the disk has no room for one.
 *
 * @implements {SyncFile}
 */
export class MemoryFile {
  #bytes = new Uint8Array(0);
  #size = 0;

  /** @param {Uint8Array} bytes @param {{ at: number }} place */
  write(bytes, { at }) {
    const end = at + bytes.length;
    if (end > this.#bytes.length) {
      const longer = new Uint8Array(2 * end);
      longer.set(this.#bytes.subarray(0, this.#size));
      this.#bytes = longer;
    }
    this.#bytes.set(bytes, at);
    this.#size = Math.max(this.#size, end);
    return bytes.length;
  }

  /** @param {Uint8Array} into @param {{ at: number }} place */
  read(into, { at }) {
    const found = this.#bytes.subarray(at, Math.max(at, Math.min(this.#size, at + into.length)));
    into.set(found);
    return found.length;
  }

  /** Only ever shortens it. @param {number} size */
  truncate(size) {
    this.#bytes = this.#bytes.slice(0, size);
    this.#size = size;
  }

  getSize() {
    return this.#size;
  }

  flush() {}

  close() {}
}
