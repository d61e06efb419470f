/*
 * Checks the pure functions behind the pills with fixed lists. Each takes the selection as an
 * argument and returns a new result, so the cases share only the `statuses` group and can run in
 * any order.
 */
import { expect, it } from 'vitest';
import { CLEAR_KEY, chooseInGroup, type PillValue, singleValueOf, summarizeGroup, toggle } from './pillValues';

/**
 * One default value, two that filter, and null, which can be found only through the key that
 * `keyOf` gives it.
 */
const statuses = [{ value: 'all', isDefault: true }, { value: 'open' }, { value: 'done' }, { value: null }];

it('adds a value that is pressed, and removes it when it is pressed again', () => {
  expect(toggle(['a'], 'b')).toEqual(['a', 'b']);
  expect(toggle(['a', 'b'], 'a')).toEqual(['b']);
});

// "mine" belongs to no item of the group, so it has to survive each choice. In the first row it is
// set apart, "open" joins "done", and the result is "mine", "done", "open". In single mode "open"
// replaces "done" instead.
it.each<[string, 'single' | 'multi', PillValue[], PillValue[] | undefined]>([
  ['open', 'multi', ['mine', 'done'], ['mine', 'done', 'open']],
  ['done', 'multi', ['mine', 'done'], ['mine']],
  ['open', 'single', ['mine', 'done'], ['mine', 'open']],
  ['open', 'single', ['open'], []],
  ['__null__', 'multi', [], [null]],
  [CLEAR_KEY, 'multi', ['open', 'mine', 'done'], ['mine']],
  [CLEAR_KEY, 'multi', ['mine'], undefined],
  ['gone', 'multi', ['mine'], undefined],
])('choosing %s (%s) among %j gives %j', (key, mode, selected, result) => {
  expect(chooseInGroup(statuses, selected, key, mode)).toEqual(result);
});

// A chosen default counts as no filter: "all" gives 0.
it('summarizes a group by its only filter, or by their number', () => {
  expect(summarizeGroup(statuses, ['all'])).toEqual({ only: undefined, count: 0 });
  expect(summarizeGroup(statuses, ['open'])).toEqual({ only: { value: 'open' }, count: 1 });
  expect(summarizeGroup(statuses, ['open', 'done'])).toEqual({ only: undefined, count: 2 });
});

// With "x" current, a reported "x", "y" gives the last one, "y"; "x" alone means no change, and so
// clears it.
it('clears a single value that is pressed again', () => {
  expect(singleValueOf('x', ['x', 'y'])).toBe('y');
  expect(singleValueOf('x', [])).toBeUndefined();
  expect(singleValueOf('x', ['x'])).toBeUndefined();
});
