/** @typedef {{ pageSize: number, waOffset: number, waSalt1: number, pageData?: Uint8Array }} Place */

/**
 * Where in the write-ahead log the pages of one save lie, by their places in the database. The engine keeps a `Map` with
 * an object for each page. A first download makes so many of these that the browser takes 40 MB more for its workers.
 * Here, a page is one number wherever that says all.
 */
export class LoggedPages {
  #pageSize = 0;
  #waSalt1 = 0;
  /** @type {Map<number, number | Place>} */ #places = new Map();

  get size() {
    return this.#places.size;
  }

  /** @param {number} offset */
  get(offset) {
    const place = this.#places.get(offset);
    return typeof place === 'number' ? { pageSize: this.#pageSize, waOffset: place, waSalt1: this.#waSalt1 } : place;
  }

  /** @param {number} offset @param {Place} place */
  set(offset, place) {
    const { pageSize, waOffset, waSalt1, pageData } = place;
    if (this.size === 0) [this.#pageSize, this.#waSalt1] = [pageSize, waSalt1];
    const isPlain = !pageData && pageSize === this.#pageSize && waSalt1 === this.#waSalt1;
    this.#places.set(offset, isPlain ? waOffset : place);
  }

  /** @param {number} offset */
  delete(offset) {
    this.#places.delete(offset);
  }

  keys() {
    return this.#places.keys();
  }

  /** @returns {Generator<[number, Place]>} */
  *[Symbol.iterator]() {
    for (const offset of this.keys()) yield [offset, this.get(offset)];
  }

  /** As other tabs expect it, also those that an earlier version still runs in. */
  toMap() {
    return new Map(this);
  }

  /** @param {Map<number, Place>} map */
  static from(map) {
    const pages = new LoggedPages();
    for (const [offset, place] of map) pages.set(offset, place);
    return pages;
  }
}
