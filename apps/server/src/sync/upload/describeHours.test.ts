/*
 * Checks the wording of one Saturday period: within an afternoon, until midnight, and all day.
 */
import { expect, it } from 'vitest';
import { describeHours } from './describeHours.ts';

it.each([
  ['16:00:00', '20:00:00', 'السبت ٤:٠٠–٨:٠٠ م'],
  ['16:00:00', '23:59:00', 'السبت ٤:٠٠ م – منتصف الليل'],
  ['00:00:00', '23:59:00', 'السبت طوال اليوم'],
])('tells the hours from %s to %s', (starts_at, ends_at, words) => {
  const hours = describeHours([{ id: 'a', day_of_week: 'saturday', starts_at, ends_at }]);
  // `Intl` may put special spaces into times; the expected words have plain ones.
  expect(hours.replaceAll(/\s/g, ' ')).toBe(words);
});
