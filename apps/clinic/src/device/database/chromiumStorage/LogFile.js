/** How much is held back, so that it is one write. */
const MOST_BYTES = 1_048_576;
/** How much of a save waits in memory for its end, while the storage is full: that of thousands of imported patients. */
const MOST_BYTES_WHEN_FULL = 128 * MOST_BYTES;
/** Of what the engine writes to its log: a header, which also ends each save, and the kind in its first byte. */
const HEADER_BYTES = 32;
const PAGE = 0;

/** @typedef {import('../GatheredFile.js').SyncFile} SyncFile */

/** @param {ArrayBufferView} view */
const bytesOf = ({ buffer, byteOffset, byteLength }) => new Uint8Array(buffer, byteOffset, byteLength);

/**
 * One of the two write-ahead logs, which take turns: while the engine fills one, the other is moved into the database.
 *
 * - The pages of a save are stored at once, with its end: the browser takes as long for each write as for 16 kB. Unlike
 *   in a `GatheredFile`, what can't be stored stays here until it is cut off: the log must have no gaps.
 * - On a full disk, a save fails at its end, not before. SQLite undoes all of it at the first write that fails. If that
 *   belongs to what the sync engine does within a save, the engine then frees memory that SQLite still uses: later
 *   saves would seem to succeed, and store nothing.
 * - After a power cut, the disk may have any part of what was not flushed. The engine leaves a log by a pointer at its
 *   end, and begins the next one with a header. If only one of them were left, the saves behind it would be gone, or
 *   the database half a save ahead of its logs. So each log is begun only once the former one is on the disk, and what
 *   this one held before is not; and nothing is told of it before its header is on the disk, too.
 */
export class LogFile {
  #file;
  /** @type {LogFile | undefined} */
  #other;
  #kept = new Uint8Array(0);
  #start = 0;
  #length = 0;

  /** @param {SyncFile} file */
  constructor(file) {
    this.#file = file;
  }

  /** @param {SyncFile[]} files */
  static pair(files) {
    const logs = files.map((file) => new LogFile(file));
    for (const [index, log] of logs.entries()) log.#other = logs[1 - index];
    return logs;
  }

  #store() {
    if (this.#length === 0) return;
    this.#writeAll(this.#kept.subarray(0, this.#length), this.#start);
    this.#empty();
  }

  #empty() {
    this.#length = 0;
    if (this.#kept.length > MOST_BYTES) this.#kept = new Uint8Array(MOST_BYTES);
  }

  #makeRoom() {
    try {
      this.#store();
    } catch (error) {
      if (this.#kept.length === MOST_BYTES_WHEN_FULL) throw error;
      const longer = new Uint8Array(2 * this.#kept.length);
      longer.set(this.#kept);
      this.#kept = longer;
    }
  }

  /** @param {Uint8Array} bytes @param {number} at */
  #writeAll(bytes, at) {
    if (this.#file.write(bytes, { at }) !== bytes.length) throw new Error('The storage is full');
  }

  /** @param {Uint8Array} header */
  #begin(header) {
    this.#other?.flush();
    this.#file.flush();
    try {
      this.#writeAll(header, 0);
      this.#file.flush();
    } catch (error) {
      this.#file.truncate(0);
      throw error;
    }
  }

  /** @param {ArrayBufferView} view @param {{ at: number }} place */
  write(view, { at }) {
    const bytes = bytesOf(view);
    if (at === 0) this.#begin(bytes);
    else {
      if (this.#kept.length === 0) this.#kept = new Uint8Array(MOST_BYTES);
      if (at !== this.#start + this.#length) this.#store();
      else if (this.#length + bytes.length > this.#kept.length) this.#makeRoom();
      if (this.#length === 0) this.#start = at;
      this.#kept.set(bytes, this.#length);
      this.#length += bytes.length;
      if (bytes.length === HEADER_BYTES && bytes[0] !== PAGE) this.#store();
    }
    return bytes.length;
  }

  /**
   * Whether there is room for the last save's end here, and for the beginning of the next log. On a full disk, a save
   * would point to a log that was never begun, and those after it would be lost.
   *
   * @param {number} at
   */
  hasRoomToEnd(at) {
    try {
      this.#store();
      this.#writeAll(new Uint8Array(2 * HEADER_BYTES), at);
      this.#other?.#writeAll(new Uint8Array(HEADER_BYTES), 0);
      return true;
    } catch {
      return false;
    }
  }

  /** @param {ArrayBufferView} into @param {{ at: number }} place */
  read(into, { at }) {
    const from = at - this.#start;
    const isHere = from >= 0 && from + into.byteLength <= this.#length;
    if (!isHere && from < this.#length && from + into.byteLength > 0) this.#store();
    if (!isHere) return this.#file.read(into, { at });
    bytesOf(into).set(this.#kept.subarray(from, from + into.byteLength));
    return into.byteLength;
  }

  /** Only what follows the last save is ever cut off, or all. @param {number} size */
  truncate(size) {
    this.#empty();
    this.#file.truncate(size);
  }

  getSize() {
    return this.#file.getSize();
  }

  flush() {
    this.#store();
    this.#file.flush();
  }

  close() {
    this.#file.close();
  }
}
