/** Memory for a page that is copied on at once. For each page anew, it takes ten times as long to get as to write it. */
export class PageMemory {
  #page = new Uint8Array(0);

  /** @param {number} size */
  lend(size) {
    if (this.#page.length !== size) this.#page = new Uint8Array(size);
    return this.#page;
  }
}
