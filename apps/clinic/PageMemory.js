/** Memory for pages that are copied on at once. For each page anew, it takes ten times as long to get as to write it. */
export class PageMemory {
  #page = new Uint8Array(0);
  #frame = new Uint8Array(0);

  /** @param {number} size */
  lend(size) {
    if (this.#page.length !== size) this.#page = new Uint8Array(size);
    return this.#page;
  }

  /** A page with its header before it, to be written at once. @param {DataView} header @param {Uint8Array} page */
  join(header, page) {
    const size = header.byteLength + page.byteLength;
    if (this.#frame.length !== size) this.#frame = new Uint8Array(size);
    this.#frame.set(new Uint8Array(header.buffer));
    this.#frame.set(page, header.byteLength);
    return this.#frame;
  }
}
