/** @typedef {{ write(bytes: Uint8Array, place: { at: number }): number }} LogFile */

const MOST_BYTES = 1_048_576;

/**
 * Gathers the frames of a write-ahead log, each a page with a header, into long writes: the storage of a browser takes
 * as long for one page as for 60.
 */
export class LogFrames {
  /** @type {Uint8Array | undefined} */
  #gathered;
  /** @type {LogFile | undefined} */
  #file;
  #start = 0;
  #length = 0;
  #page = new Uint8Array(0);

  /** @param {LogFile} file @param {number} at @param {DataView} header @param {Uint8Array} page */
  add(file, at, header, page) {
    const size = header.byteLength + page.byteLength;
    if (file !== this.#file || at !== this.#start + this.#length || this.#length + size > MOST_BYTES) this.store();
    if (this.#length === 0) {
      this.#file = file;
      this.#start = at;
    }
    this.#gathered ??= new Uint8Array(MOST_BYTES);
    this.#gathered.set(new Uint8Array(header.buffer), this.#length);
    this.#gathered.set(page, this.#length + header.byteLength);
    this.#length += size;
    return size;
  }

  /** Before anybody reads them from the file: this connection a page that it has written, others all of a transaction. */
  store() {
    if (!this.#file || !this.#gathered || this.#length === 0) return;
    const length = this.#length;
    this.#length = 0;
    if (this.#file.write(this.#gathered.subarray(0, length), { at: this.#start }) !== length) {
      throw new Error('The storage is full');
    }
  }

  /** For a transaction that is undone. */
  drop() {
    this.#length = 0;
  }

  /**
   * Memory for a page that is copied on at once. A page of new memory takes ten times as long to get as to read.
   *
   * @param {number} size
   */
  lend(size) {
    if (this.#page.length !== size) this.#page = new Uint8Array(size);
    return this.#page;
  }
}
