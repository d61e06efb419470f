export type PageRequest<Cursor = number> = {
  cursor: Cursor;
  pageSize: number;
  /** Aborted when nobody waits for the page any more. */
  signal?: AbortSignal;
};

export type Page<Item, Meta = undefined, Cursor = number> = {
  items: Item[];
  /** Undefined at the end of the list. */
  nextCursor: Cursor | undefined;
  meta?: Meta;
};

export type LoadPage<Item, Meta = undefined, Cursor = number> = (
  request: PageRequest<Cursor>,
) => Promise<Page<Item, Meta, Cursor>>;

const PAGES_A_BLOCK = 10;

/**
 * Reads the pages of a list from the database. When a list is read again, several pages are read at once: one that was
 * scrolled far is soon up to date, and no result is so large that the screen would freeze.
 */
export const createPageReader = <Item, Meta>(load: LoadPage<Item, Meta>, pageSize: number) => {
  let block: (Page<Item, Meta> & { start: number }) | undefined;

  return async (cursor: number, knownCursors: readonly number[], signal?: AbortSignal): Promise<Page<Item, Meta>> => {
    const index = knownCursors.indexOf(cursor);
    if (index < 0) return load({ cursor, pageSize, signal });
    if (!block || index % PAGES_A_BLOCK === 0) {
      const pageCount = Math.min(PAGES_A_BLOCK, knownCursors.length - index);
      block = { ...(await load({ cursor, pageSize: pageSize * pageCount, signal })), start: cursor };
    }
    const from = cursor - block.start;
    const items = block.items.slice(from, from + pageSize);
    return {
      items,
      nextCursor: items.length === pageSize ? cursor + pageSize : undefined,
      meta: from === 0 ? block.meta : undefined,
    };
  };
};
