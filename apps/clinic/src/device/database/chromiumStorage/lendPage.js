let page = new Uint8Array(0);

/**
 * Memory for a page of the database, valid until the next call. Allocating it for each page takes ten times as long as
 * writing the page.
 *
 * @param {number} size
 */
export const lendPage = (size) => {
  if (page.length !== size) page = new Uint8Array(size);
  return page;
};
