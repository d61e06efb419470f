/*
 * Checks how pages of history are reused on a reload and how rows become timeline items. `entries`
 * builds numbered rows and an in-memory server cuts them into pages, so the ids show which entries
 * arrived and in what order. `read` walks down page by page through `readTimelinePage`, and
 * handing its result back in as `known` plays a reload of a history that may have grown. The last
 * tests call `toTimeline` directly and pass in its former result to check object identity.
 */
import type { AuditLogRow, AuditTimelinePage } from '@quorvelane/domain/auditEntries';
import { describe, expect, it } from 'vitest';
import { readTimelinePage, toTimeline } from './timeline';

/** One write for each number, the newest first. */
const entries = (newest: number, oldest: number): AuditLogRow[] =>
  Array.from({ length: newest - oldest + 1 }, (_, at) => ({
    id: `${newest - at}`,
    table_name: 'labs',
    operation: 'INSERT',
    created_at: '2026-03-02T09:00:00.000Z',
    client_change_id: 1,
    user_organization_association_id: 'rana',
    local_client_transaction_id: '1',
    batch_id: `write ${newest - at}`,
    performed_by_user_name: null,
    metadata: { v: 2 },
  }));

describe('after a reload', () => {
  const PAGE = 10;
  /** The server's history up to an entry. */
  const serverOf = (newest: number) => {
    // Records each requested cursor, so that a test can count the requests that reached the
    // server.
    const asked: (string | null)[] = [];
    const fetchPage = async (cursor: string | null): Promise<AuditTimelinePage> => {
      asked.push(cursor);
      const from = cursor === null ? newest : Number(cursor);
      // A page stops at entry 1 and then has no next cursor. From 50, it holds 50 to 41 and the
      // next cursor is 40.
      const to = Math.max(1, from - PAGE + 1);
      return { rows: entries(from, to), nextCursor: to > 1 ? `${to - 1}` : null };
    };
    return { asked, fetchPage };
  };
  type Known = { pages: AuditTimelinePage[]; pageParams: (string | null)[] };
  /** Fetches pages as TanStack Query does. */
  const read = async (newest: number, pageCount: number, known?: Known) => {
    const { asked, fetchPage } = serverOf(newest);
    const fresh: Known = { pages: [], pageParams: [] };
    let cursor: string | null = null;
    // The body runs first because null asks for the newest page here, whereas a null cursor
    // afterwards means the end.
    do {
      const page = await readTimelinePage({ cursor, known, fetchPage });
      fresh.pages.push(page);
      fresh.pageParams.push(cursor);
      cursor = page.nextCursor;
    } while (cursor !== null && fresh.pages.length < pageCount);
    const ids = fresh.pages.flatMap(({ rows }) => rows.map(({ id }) => Number(id)));
    return { ...fresh, asked, ids };
  };

  // The known pages hold 50–41, 40–31 and 30–21. At 53, one request reaches entry 50 and the first
  // page grows to 13 rows. At 67, the newest page stops at 58, so 57–48 is fetched too and 17 rows
  // are added. At 100, three requests get down to 71 without meeting entry 50, so the newest page
  // stands alone, and its followers at 90 and 80 are not known and cost two more.
  it.each([
    ['nothing is new', 50, 1],
    ['some is new', 53, 1],
    ['more than a page is new', 67, 2],
    // With too many new pages it starts over, after no more requests than there are known pages.
    ['nearly everything is new', 100, 5],
  ])('the whole way down is there again when %s', async (_, newest, calls) => {
    const known = await read(50, 3);
    const fresh = await read(newest, 3, known);
    expect(fresh.asked).toHaveLength(calls);
    expect(fresh.ids).toEqual(Array.from({ length: fresh.ids.length }, (_, at) => newest - at));
    // New rows go into the first page, so three pages still reach entry 21. Starting over at 100
    // gives 30 entries, down to 71.
    if (newest < 100) expect(fresh.ids.at(-1)).toBe(21);
    // Equal rows are not enough here: the known page object itself has to come back.
    if (newest === 50) expect(fresh.pages[0]).toBe(known.pages[0]);
  });

  it('an import on a later one of the new pages still tells how many of its entries were left out', async () => {
    const known = await read(50, 3);
    const passedOver = { 'write 55': 4000 };
    const fetchPage = async (cursor: string | null): Promise<AuditTimelinePage> => {
      const page = await serverOf(67).fetchPage(cursor);
      return page.rows.some(({ batch_id }) => batch_id === 'write 55') ? { ...page, passedOver } : page;
    };
    // The count arrives with the second fetched page, 57 to 48, and would be lost if just the
    // newest page's `passedOver` were kept.
    expect((await readTimelinePage({ cursor: null, known, fetchPage })).passedOver).toEqual(passedOver);
  });

  it.each([
    ['on the first page', 50],
    ['below a page of news', 65],
  ])('an import that was still being written the last time is read anew: %s', async (_, newest) => {
    const known = await read(50, 3);
    const passedOver = { 'write 50': 4000 };
    const fetchPage = async (cursor: string | null): Promise<AuditTimelinePage> => {
      const page = await serverOf(newest).fetchPage(cursor);
      return page.rows.some(({ batch_id }) => batch_id === 'write 50') ? { ...page, passedOver } : page;
    };
    // The known first page has no count for write 50, so the count differs and the newest page is
    // returned as it came. At 65, merging would give 25 rows and cursor 40 instead of 10 rows and
    // cursor 55.
    const { rows, nextCursor } = await readTimelinePage({ cursor: null, known, fetchPage });
    expect([rows.length, nextCursor]).toEqual([PAGE, `${newest - PAGE}`]);
  });

  it('an empty history gets its first entry', async () => {
    // No fetched row can match an empty known page, so the search ends because the new page has no
    // next cursor.
    const known = { pages: [{ rows: [], nextCursor: null }], pageParams: [null] };
    expect((await read(1, 1, known)).ids).toEqual([1]);
  });
});

describe('the timeline', () => {
  it('begins with the newest write and ends with the last page', () => {
    const pages = [{ rows: entries(3, 2), nextCursor: '1' }];
    const ends = (hasMore: boolean) => toTimeline(pages, hasMore, []).map(({ isFirst, isLast }) => [isFirst, isLast]);
    expect(ends(true)).toEqual([
      [true, false],
      [false, false],
    ]);
    expect(ends(false)[1]).toEqual([false, true]);
  });

  it('keeps unchanged items as the same objects, and has the number of entries that were left out of an import', () => {
    const pages = [{ rows: entries(9, 5), nextCursor: '4', passedOver: { 'write 5': 4000 } }];
    const before = toTimeline(pages, true, []);
    expect(before[4]?.group.passedOver).toBe(4000);
    // The outer array is new but its content is not, so the former list itself is expected.
    expect(toTimeline([...pages], true, before)).toBe(before);

    const after = toTimeline([{ rows: entries(10, 10), nextCursor: null }, ...pages], true, before);
    expect(after).toHaveLength(6);
    // The item that was first before now has a line above it.
    expect(after[1]).not.toBe(before[0]);
    expect(after.slice(2)).toEqual(before.slice(1));
    // Writes 8 to 5 have moved down one place, and are still found because former items are looked
    // up by group key.
    expect(after[2]).toBe(before[1]);
  });
});
