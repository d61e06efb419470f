const MOST_BYTES = 1_048_576;

/**
 * Writes what follows on each other in a file as one piece. The storage takes its time for each write: page by page it
 * needs five times as long.
 */
export class JoinedWrites {
  /** @type {FileSystemSyncAccessHandle | undefined} */
  #file;
  /** @type {Uint8Array | undefined} */
  #bytes;
  #start = 0;
  #length = 0;

  /** Returns how much was added. @param {FileSystemSyncAccessHandle} file @param {number} at @param {ArrayBufferView[]} parts */
  add(file, at, ...parts) {
    const size = parts.reduce((sum, { byteLength }) => sum + byteLength, 0);
    const follows = file === this.#file && at === this.#start + this.#length;
    if (!follows || this.#length + size > MOST_BYTES) this.store();
    if (this.#length === 0) {
      this.#file = file;
      this.#start = at;
    }
    this.#bytes ??= new Uint8Array(MOST_BYTES);
    for (const { buffer, byteOffset, byteLength } of parts) {
      this.#bytes.set(new Uint8Array(buffer, byteOffset, byteLength), this.#length);
      this.#length += byteLength;
    }
    return size;
  }

  /** What was added there and not yet stored, to be copied on at once. @param {FileSystemSyncAccessHandle} file @param {number} at @param {number} size */
  find(file, at, size) {
    const from = at - this.#start;
    if (file !== this.#file || from < 0 || from + size > this.#length) return undefined;
    return this.#bytes?.subarray(from, from + size);
  }

  /** What can't be stored is kept for the next try: a later part must never stand behind a gap. */
  store() {
    if (!this.#file || !this.#bytes || this.#length === 0) return;
    const stored = this.#file.write(this.#bytes.subarray(0, this.#length), { at: this.#start });
    if (stored !== this.#length) throw new Error('The storage is full');
    this.#length = 0;
  }

  forget() {
    this.#length = 0;
  }
}
