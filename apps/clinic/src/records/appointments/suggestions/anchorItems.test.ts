/*
 * Checks the labels and the order of the start choices for several anchor days, as seen from one
 * fixed moment.
 */
import { expect, it } from 'vitest';
import { polyfillIntl } from '#/device/intl';
import { createLocaleFormatters } from '#/library/locale/createLocaleFormatters';
import { anchorItems } from './anchorItems';

// Awaited at the top level, so that the polyfill is in place before the next line builds the
// Arabic formatters.
await polyfillIntl('ar');
const locale = createLocaleFormatters({ locale: 'ar-SY' });
/** A Tuesday; weeks begin on Saturday. */
const now = new Date(2026, 11, 22, 10, 40);

// Seen from 22 December, two weeks lead to 5 January and a month to 22 January. So 5 January
// merges with a preset, while 1 February sorts last.
it.each<[string, Date | null, string[]]>([
  ['the nearest time', null, ['الأقرب', 'هذا الأسبوع', 'خلال أسبوعين', 'خلال شهر']],
  ['another week', new Date(2026, 11, 27), ['هذا الأسبوع', 'بدءًا من ٢٧ كانون الأول', 'خلال أسبوعين', 'خلال شهر']],
  ['this week', new Date(2026, 11, 24), ['هذا الأسبوع', 'خلال أسبوعين', 'خلال شهر']],
  ['the day of a preset', new Date(2027, 0, 5), ['هذا الأسبوع', 'خلال أسبوعين', 'خلال شهر']],
  ['a day after all presets', new Date(2027, 1, 1), ['هذا الأسبوع', 'خلال أسبوعين', 'خلال شهر', 'بدءًا من ١ شباط']],
])('starts from %s, and offers each start once, the earliest first', (_, anchorDay, labels) => {
  // With 6 for Saturday, this week runs from 19 to 25 December: the 24th falls within it, the 27th
  // after it.
  const items = anchorItems({ anchorDay, now, weekStartsOn: 6, locale });
  expect(items.map(({ label }) => label)).toEqual(labels);
  // Even when a preset is merged with the anchor day, `default` is the item that remains.
  expect(items.filter(({ value }) => value === 'default')).toHaveLength(1);
});
