/*
 * Checks the pure list functions behind the pickers: filtering, offering a search, moving between
 * rows and toggling a selection.
 */
import { expect, it } from 'vitest';
import {
  type ComboboxItem,
  filterItems,
  isGroupHeader,
  isSearchOffered,
  newItemSymbol,
  nextSelectable,
  toggleItem,
} from './comboboxItem';

/**
 * The order matters, since the arrow key test uses positions: 0 creates an item, 1 is a heading.
 * The last item has no text.
 */
const items: ComboboxItem[] = [
  newItemSymbol,
  { key: 'header:a', type: 'group_header', textValue: 'Crowns' },
  { key: 'zirconia', textValue: 'تاج Zirconia' },
  { key: 'metal', textValue: 'تاج معدني' },
  { key: 'unnamed' },
];

it('keeps items with the typed text, and the entry that creates one', () => {
  expect(filterItems(items, '  zirc ').map(({ key }) => key)).toEqual([newItemSymbol.key, 'zirconia']);
  expect(filterItems(items, 'CROWN').map(({ key }) => key)).toEqual([newItemSymbol.key, 'header:a']);
  // A blank search returns the very same array, not a copy.
  expect(filterItems(items, '   ')).toBe(items);
});

it('offers a search where the list is long, or as it is told', () => {
  expect([isSearchOffered('auto', 9), isSearchOffered('auto', 10), isSearchOffered('always', 1)]).toEqual([
    false,
    true,
    true,
  ]);
  expect(isSearchOffered('never', 5000)).toBe(false);
});

// From 0 downwards the heading at 1 is passed over; from 4 nothing follows, so 4 is returned.
it('skips group headings with the arrow keys, and stays at the ends', () => {
  expect(nextSelectable(items, isGroupHeader, 0, 1)).toBe(2);
  expect(nextSelectable(items, isGroupHeader, 2, -1)).toBe(0);
  expect(nextSelectable(items, isGroupHeader, 4, 1)).toBe(4);
});

// Items are compared by key, so both copies of a go at once.
it('removes a chosen item, even if it is there twice, and adds another at the end', () => {
  const [a, b] = [{ key: 'a' }, { key: 'b' }];
  expect(toggleItem([a, b, a], a)).toEqual([b]);
  expect(toggleItem([b], a)).toEqual([b, a]);
});
