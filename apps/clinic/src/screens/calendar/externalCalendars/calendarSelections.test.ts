/*
 * Checks the conversions between a selection of shown calendars and a list of hidden ones, above
 * all at the edges where everything, nothing or an unknown calendar is chosen.
 */
import { expect, it } from 'vitest';
import { hiddenFromSelection, selectionFromHidden, selectionToScopeList, toggleInList } from './calendarSelections';

/**
 * Results that are filtered from this list keep its order.
 */
const all = ['work', 'home', 'family'];

it.each<[string, string[] | null, string[] | null, string[]]>([
  ['nothing chosen', null, null, []],
  ['all', [], null, []],
  ['none', ['none'], [], all],
  ['none, whatever else is named', ['home', 'none'], [], all],
  ['one that is gone', ['gone'], ['gone'], all],
  ['some', ['family', 'work'], ['family', 'work'], ['home']],
])('parses a selection: %s', (_, selection, shown, hidden) => {
  // ['gone'] still counts as a choice, so it hides all three calendars, unlike [] and null.
  expect([selectionToScopeList(selection), hiddenFromSelection(selection, all)]).toEqual([shown, hidden]);
});

it.each<[string, string[], string[], string[]]>([
  ['all', [], all, []],
  ['none', [...all].reverse(), all, ['none']],
  ['some, in their order', ['home'], all, ['work', 'family']],
  ['all when only a calendar that is gone was hidden', ['gone'], all, []],
  ['all when there are none yet', ['work'], [], []],
])('builds a selection: %s', (_, hidden, ids, selection) => {
  // With no ids yet, 0 shown equals 0 known, which gives [] and not ['none'].
  expect(selectionFromHidden(hidden, ids)).toEqual(selection);
});

it('toggles a calendar', () => {
  const hidden = toggleInList(['home'], 'work');
  expect([hidden, toggleInList(hidden, 'home')]).toEqual([['home', 'work'], ['work']]);
});
