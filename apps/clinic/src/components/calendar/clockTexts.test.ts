import { expect, it } from 'vitest';
import { createLocaleFormatters } from '#/library/locale/createLocaleFormatters';
import { rangeTextOf } from './clockTexts';

// The formatter's time zone must not matter: a calendar's blocks show the times of the grid.
const { clockFormatter } = createLocaleFormatters({ locale: 'en-GB', timeZone: 'Asia/Damascus' });

it.each([
  ['within a day', 0, 22, 23, '\u200f22:00–23:00'],
  ['until midnight, while it is resized', 0, 22, 24, '\u200f22:00 – 00:00'],
  ['over midnight', 1, 22, 1, '\u200f22:00 – 01:00'],
  ['for a whole day', 1, 8, 8, '\u200f08:00 – 08:00'],
])('writes a range of times %s', (_, daysOn, from, to, text) => {
  const range = { start: { day: 2, hours: from, minutes: 0 }, end: { day: 2 + daysOn, hours: to, minutes: 0 } };
  expect(rangeTextOf(range, clockFormatter).replaceAll(/[\u2009\u202f]/g, '')).toBe(text);
});
