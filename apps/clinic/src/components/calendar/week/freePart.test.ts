/*
 * Checks where `freePartOf` places the words of a closure from 12 to 17 that visits partly cover.
 * The cases are written in hours, the function answers in shares of the closure, and the test
 * converts these back before it compares.
 */
import { expect, it } from 'vitest';
import type { PlacedBlock } from '../pageLayout';
import { freePartOf } from './freePart';

/**
 * Hours may be fractions, such as 13.5. Without a lane, a visit takes the full width.
 */
type Visit = [from: number, to: number, lane?: [index: number, count: number]];

const blockOf = ([from, to, [index, count] = [0, 1]]: Visit, isBackdrop = false): PlacedBlock => ({
  span: { start: { day: 0, hours: from, minutes: 0 }, end: { day: 0, hours: to, minutes: 0 } },
  column: 0,
  from: from * 60,
  to: to * 60,
  startsHere: true,
  endsHere: true,
  lane: { index, count },
  isBehind: isBackdrop,
  isBackdrop,
});

/** In a day 400 points wide, with hours of 60. */
const scale = { minuteHeight: 1, columnWidth: 400, minHeight: () => 30 };

// At 1 point a minute, a gap from 13 to 13.5 is only 30 points high, so the part from 15 on wins
// with its full 48. A task without a duration still covers 30 points, until 12.5. Lane 1 of 4
// leaves 100 points on its left and 200 on its right, of which 120 count, so the right side wins.
it.each<[string, Visit[], [from: number, to: number], [start: number, end: number]]>([
  ['no visit', [], [12, 17], [0, 1]],
  ['a visit at its beginning', [[11, 13]], [13, 17], [0, 1]],
  ['a visit in its middle', [[14, 15]], [12, 14], [0, 1]],
  [
    'visits that leave a gap too low for its words',
    [
      [12, 13],
      [13.5, 15],
    ],
    [15, 17],
    [0, 1],
  ],
  [
    'visits that leave two low gaps',
    [
      [12, 13],
      [13.5, 14],
      [14.25, 17],
    ],
    [13, 13.5],
    [0, 1],
  ],
  ['a task without a duration at its beginning', [[12, 12]], [12.5, 17], [0, 1]],
  ['one doctor who works on', [[12, 17, [1, 4]]], [12, 17], [0.5, 1]],
  [
    'visits all the time',
    [
      [12, 14],
      [14, 17],
    ],
    [12, 12],
    [0, 1],
  ],
])('writes the words of a closure from 12 to 17 where they can be read, with %s', (_, visits, hours, sides) => {
  // The closure is in the list of blocks too: backdrops are filtered out there, or it would cover
  // itself.
  const closure = blockOf([12, 17], true);
  const { freeTop, freeHeight, freeStart, freeWidth } = freePartOf(
    closure,
    [closure, ...visits.map((visit) => blockOf(visit))],
    scale,
  );
  // The closure lasts five hours, so a share times 5 gives the hours after 12. Rounding to
  // hundredths removes floating-point noise.
  expect([12 + freeTop * 5, 12 + (freeTop + freeHeight) * 5].map((hour) => Math.round(hour * 100) / 100)).toEqual(
    hours,
  );
  expect([freeStart, freeStart + freeWidth]).toEqual(sides);
});
