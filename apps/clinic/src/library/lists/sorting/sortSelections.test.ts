/*
 * Checks how a chosen order is stored for each combination of filters, matched against what a list
 * offers and named in the menu, and how filters become the key it is stored under. Each case
 * passes in its own data, so none depends on another.
 */
import { describe, expect, it } from 'vitest';
import {
  getSortMenuEntries,
  getSortScopeKey,
  rememberSortSelection,
  resolveSort,
  resolveSortSelection,
  type SortSelections,
} from './sortSelections';

describe('the order chosen for a combination of filters', () => {
  it('is forgotten when 50 others were chosen since', () => {
    let selections: SortSelections = {};
    for (let scope = 0; scope < 50; scope += 1) selections = rememberSortSelection(selections, `s${scope}`, 'name');
    // Choosing again moves s0 behind s49, so s1 is now the oldest entry and the one that a 51st
    // scope pushes out.
    selections = rememberSortSelection(selections, 's0', 'date');
    selections = rememberSortSelection(selections, 'new', 'name');
    expect(Object.keys(selections)).toHaveLength(50);
    expect(selections).toMatchObject({ s0: 'date', new: 'name' });
    expect(selections).not.toHaveProperty('s1');
    expect(rememberSortSelection(selections, 's0', 'auto')).not.toHaveProperty('s0');
  });

  it('is replaced by the first one that the list offers, if it is no longer offered', () => {
    expect(resolveSortSelection('a', ['b', 'c'])).toBe('auto');
    expect(resolveSort(['b', 'c'], 'auto')).toBe('b');
    expect(() => resolveSort([], 'auto')).toThrow('no sort options offered');
  });
});

it('names the automatic order in the menu', () => {
  expect(getSortMenuEntries({ options: ['b', 'c'], getLabel: (key) => key.toUpperCase() })).toEqual([
    { key: 'auto', label: 'تلقائي (B)' },
    { key: 'b', label: 'B' },
    { key: 'c', label: 'C' },
  ]);
});

// Arrays are sorted as text, hence [10,9]: the key has to be stable, not in numeric order. False
// and an empty text count as set filters, null does not.
it.each([
  [{}, {}, 'all'],
  [{ clear: true, labels: null }, { ignoreKeys: ['clear'] }, 'all'],
  [{ today: true, labels: ['b', 'a'] }, {}, '[["labels",["a","b"]],["today",true]]'],
  [{ ages: [9, 10], range: { min: 1, max: 2 } }, {}, '[["ages",[10,9]],["range",{"max":2,"min":1}]]'],
  [{ done: false, text: '' }, {}, '[["done",false],["text",""]]'],
])('remembers the order for the filters %o, with %o, under the key %s', (filters, options, key) => {
  expect(getSortScopeKey(filters, options)).toBe(key);
});
