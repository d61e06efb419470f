/*
 * Checks when a suggestion's text includes the year, with the Arabic locale.
 */
import { expect, it } from 'vitest';
import { createLocaleFormatters } from '#/library/locale/createLocaleFormatters';
import { startText } from './startText';

it.each([
  ['shortly after the turn of the year', new Date(2027, 0, 2, 11), 'السبت ٢ ك٢، ١١:٠٠ ص'],
  ['far from today', new Date(2027, 11, 4, 11), 'السبت ٤ ك١ ٢٠٢٧، ١١:٠٠ ص'],
])('writes the year of a time only where it is unclear: %s', (_case, start, text) => {
  // From 31 December 2026, 2 January is two days off and needs no year, though the year differs; 4
  // December 2027 does.
  const seenFrom = new Date(2026, 11, 31);
  const written = startText(createLocaleFormatters({ locale: 'ar-SY' }), {
    start: start.getTime(),
    mode: 'datetimes',
    seenFrom,
  });
  expect(written).toBe(text);
});
