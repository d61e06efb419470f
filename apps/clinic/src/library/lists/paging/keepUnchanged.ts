/*
 * Merges a fresh read of a paged list into the former one, reusing whatever is equal: first rows,
 * then pages, then the whole result. Rows are matched by name across pages, so one that moved is
 * still recognised.
 */
import { type InfiniteData, replaceEqualDeep } from '@tanstack/react-query';
import type { Page } from './createPageReader';

type Item = { id?: unknown; key?: unknown };
type Pages = InfiniteData<Page<Item, unknown, unknown>, unknown>;

const nameOf = ({ id, key }: Item, index: number) => id ?? key ?? index;

const areSame = (some: readonly unknown[], others: readonly unknown[]) =>
  some.length === others.length && some.every((one, index) => one === others[index]);

/** Rows that did not change stay the same objects, wherever they stand by now, and are not drawn again. */
export const keepUnchanged = (before: Pages | undefined, now: Pages): Pages => {
  if (!before) return now;
  const known = new Map(before.pages.flatMap(({ items }) => items).map((item, index) => [nameOf(item, index), item]));
  // Counts across pages, like the index in `known`, so rows without id or key are matched by their
  // place in the whole list.
  let place = 0;
  const pages = now.pages.map((page, index) => {
    const items = page.items.map((item) => replaceEqualDeep(known.get(nameOf(item, place++)), item));
    const former = before.pages[index];
    if (!former) return { ...page, items };
    // Items are left out here, since their rows are already compared.
    const rest = replaceEqualDeep({ ...former, items: null }, { ...page, items: null });
    const kept = { ...rest, items: areSame(former.items, items) ? former.items : items };
    return areSame(Object.values(former), Object.values(kept)) ? former : kept;
  });
  return areSame(before.pages, pages) ? before : { ...now, pages };
};
