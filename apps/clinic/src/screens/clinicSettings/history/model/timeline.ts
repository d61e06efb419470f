import type { AuditTimelinePage } from '@quorvelane/domain/auditEntries';
import { isSameContent } from '#/utils/isSameContent';
import { keepSame } from '#/utils/keepSame';
import { type AuditRowGroup, groupAuditRows, visibleAuditGroups } from './groups';

export type TimelineItem = { group: AuditRowGroup; isFirst: boolean; isLast: boolean };

const isSame = (one: TimelineItem | undefined, other: TimelineItem): one is TimelineItem =>
  one !== undefined &&
  one.isFirst === other.isFirst &&
  one.isLast === other.isLast &&
  one.group.passedOver === other.group.passedOver &&
  one.group.rows.length === other.group.rows.length &&
  one.group.rows.every((row, at) => isSameContent(row, other.group.rows[at]));

/**
 * The fetched pages as a list with one item for each write. Unchanged items stay the same objects, so that only the
 * others are rendered again.
 */
export const toTimeline = (
  pages: readonly AuditTimelinePage[],
  hasMore: boolean,
  former: readonly TimelineItem[],
): readonly TimelineItem[] => {
  const passedOver = new Map(pages.flatMap((page) => Object.entries(page.passedOver ?? {})));
  const groups = visibleAuditGroups(groupAuditRows(pages.flatMap(({ rows }) => rows)));
  const known = new Map(former.map((item) => [item.group.key, item]));
  const items = groups.map((group, at) => ({
    group: passedOver.has(group.batchId) ? { ...group, passedOver: passedOver.get(group.batchId) } : group,
    isFirst: at === 0,
    isLast: at === groups.length - 1 && !hasMore,
  }));
  return keepSame(items, former, (item) => {
    const before = known.get(item.group.key);
    return isSame(before, item) ? before : item;
  });
};

type Known = { pages: readonly AuditTimelinePage[]; pageParams: readonly unknown[] };
type Options = {
  cursor: string | null;
  /** The pages that were fetched before. */
  known: Known | undefined;
  fetchPage: (cursor: string | null) => Promise<AuditTimelinePage>;
};

/**
 * One page of the history, from `known` where possible, since entries never change. A reload fetches only what is new
 * and adds it to the first page.
 */
export const readTimelinePage = async ({ cursor, known, fetchPage }: Options): Promise<AuditTimelinePage> => {
  const [first] = known?.pages ?? [];
  if (cursor !== null) return known?.pages[known.pageParams.indexOf(cursor)] ?? fetchPage(cursor);
  if (!known || !first) return fetchPage(null);

  const firstRows = new Set(first.rows.map(({ id }) => id));
  const newest = await fetchPage(null);
  let page = newest;
  let { rows, passedOver } = page;
  // If the new entries fill as many pages as are known, it is less work to start over.
  for (let calls = 1; !page.rows.some(({ id }) => firstRows.has(id)); calls++) {
    if (page.nextCursor === null || calls >= known.pages.length) return newest;
    page = await fetchPage(page.nextCursor);
    rows = [...rows, ...page.rows];
    passedOver = { ...passedOver, ...page.passedOver };
  }
  // An import is written in parts, and has grown if it was not complete the last time.
  const hasGrown = first.rows.some(({ batch_id }) => {
    const count = passedOver?.[batch_id];
    return count !== undefined && count !== first.passedOver?.[batch_id];
  });
  if (hasGrown) return newest;
  const added = rows.filter(({ id }) => !firstRows.has(id));
  if (added.length === 0) return first;
  return { ...first, rows: [...added, ...first.rows], passedOver: { ...first.passedOver, ...passedOver } };
};
