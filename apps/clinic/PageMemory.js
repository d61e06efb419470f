/** Reuses memory for database pages: allocating it for each page takes ten times as long as writing the page. */
export class PageMemory {
  #page = new Uint8Array(0);
  #frame = new Uint8Array(0);

  /** Valid until the next call: whoever borrows it copies the page at once. @param {number} size */
  lend(size) {
    if (this.#page.length !== size) this.#page = new Uint8Array(size);
    return this.#page;
  }

  /** A page behind its header, so that both are one write. @param {DataView} header @param {Uint8Array} page */
  join(header, page) {
    const size = header.byteLength + page.byteLength;
    if (this.#frame.length !== size) this.#frame = new Uint8Array(size);
    this.#frame.set(new Uint8Array(header.buffer));
    this.#frame.set(page, header.byteLength);
    return this.#frame;
  }
}
