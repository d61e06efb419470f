/*
 * Decides, without reading or writing anything itself, which notes a reader gets and what follows
 * from them. `selectWhatsNewItems` joins the app's registry with the server's rows; the entries it
 * returns feed the functions for the first page, the unread count, the automatic opening and the
 * dismissals to store.
 */
import { fromDbBool } from '#/library/data/dbHelpers';
import type { TipRow } from './createBuildTipsQuery';
import type { WhatsNewContext, WhatsNewEntry, WhatsNewItem } from './whatsNewItem';

/**
 * A missing bound sets no limit, and both bounds are inclusive.
 */
export const isWithinViewableWindow = (
  { viewableFrom, viewableUntil }: Pick<TipRow, 'viewableFrom' | 'viewableUntil'>,
  nowMs: number,
): boolean =>
  !(viewableFrom && Date.parse(viewableFrom) > nowMs) && !(viewableUntil && Date.parse(viewableUntil) < nowMs);

type Selection = {
  registry: readonly WhatsNewItem[];
  rows: readonly TipRow[];
  context: WhatsNewContext;
  nowMs: number;
};

/** The notes for this reader, in the registry's order. */
export const selectWhatsNewItems = ({ registry, rows, context, nowMs }: Selection): WhatsNewEntry[] => {
  // If a type has several rows, the last one wins.
  const byType = new Map(rows.map((row) => [row.type, row]));
  return registry.flatMap((item) => {
    const row = byType.get(item.tipType);
    // Only an explicit `false` hides a note, so an item without `shouldRender` is shown.
    if (!row || !isWithinViewableWindow(row, nowMs) || item.shouldRender?.(context) === false) return [];
    return [{ item, tipId: row.id, isViewed: row.viewId !== null, isIntrusive: fromDbBool(row.intrusive) }];
  });
};

export const countUnviewed = (entries: readonly WhatsNewEntry[]): number =>
  entries.filter(({ isViewed }) => !isViewed).length;

/** The first unread page, or the first of all. */
export const initialPageIndex = (entries: readonly WhatsNewEntry[]): number =>
  Math.max(
    0,
    entries.findIndex(({ isViewed }) => !isViewed),
  );

type Announced = { entries: readonly WhatsNewEntry[]; dismissedTipTypes: readonly string[] };

/**
 * One intrusive note that is neither read nor dismissed is enough.
 */
export const shouldAutoOpenWhatsNew = ({ entries, dismissedTipTypes }: Announced): boolean =>
  entries.some(
    ({ item, isViewed, isIntrusive }) => isIntrusive && !isViewed && !dismissedTipTypes.includes(item.tipType),
  );

type Dismissal = {
  rows: readonly TipRow[];
  entries: readonly WhatsNewEntry[];
  alreadyDismissed: readonly string[];
};

/** The types of notes that must not open by themselves again. Those without a row on the server drop out. */
export const intrusiveTipTypesToRecord = ({ rows, entries, alreadyDismissed }: Dismissal): string[] => {
  const closed = new Set([...alreadyDismissed, ...entries.map(({ item }) => item.tipType)]);
  // Follows the order of the rows, so with rows for search and zoom, closing zoom after search
  // gives search, then zoom.
  return rows.flatMap(({ type, intrusive }) => (type && fromDbBool(intrusive) && closed.has(type) ? [type] : []));
};
