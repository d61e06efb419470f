/*
 * Checks from which day suggestions start, given the days on view and today, with windows made
 * from a number of days or passed in directly.
 */
import { expect, it } from 'vitest';
import { resolveSuggestionAnchorDay, resolveSuggestionAnchorDayForWindow } from './suggestionAnchor';

/**
 * Months count from zero, so 2 is March.
 */
const day = (date: number, hour = 0) => new Date(2027, 2, date, hour);

it.each([
  ['a week with today in it', 6, 7, 9, 13],
  ['three days with today in them', 8, 3, 9, 11],
  ['the last of three days', 7, 3, 9, 10],
  ['a past day alone', 2, 1, 9, 2],
  ['a past week', 1, 7, 9, 9],
  ['a coming week', 13, 7, 9, 13],
  ['no days, which counts as one', 2, 0, 9, 2],
  ['an unknown number of days, which counts as one', 2, Number.NaN, 9, 2],
  ['two days and a part of a third', 8, 2.9, 9, 10],
])(
  'finds the day from which times are suggested, where the calendar shows %s',
  (_name, first, count, today, expected) => {
    // The hours differ on purpose: the result must be midnight whatever time the inputs carry.
    expect(resolveSuggestionAnchorDay(day(first, 15), count, day(today, 23))).toEqual(day(expected));
  },
);

it('goes on where the next page of a calendar without Fridays begins', () => {
  // The view ends on Thursday the 11th and the next begins on Saturday the 13th, so adding one day
  // to the end would give the hidden Friday.
  const window = { viewStart: day(6, 9), viewEnd: day(11, 9), nextWindowStart: day(13, 9) };
  expect(resolveSuggestionAnchorDayForWindow(window, day(11, 20))).toEqual(day(13));
});
