/*
 * Checks that given_name alone already rules out full_name, that spaces are collapsed, and that
 * values other than text count as empty.
 */
import { expect, it } from 'vitest';
import { nameFromUserMetadata } from './nameFromUserMetadata';

it.each([
  [null, '', ''],
  [{ given_name: ' ليلى ', full_name: 'رنا' }, 'ليلى', ''],
  [{ full_name: '  ليلى  بنت   حداد ' }, 'ليلى', 'بنت حداد'],
  [{ full_name: ' ', name: 'ليلى' }, 'ليلى', ''],
  [{ name: 7 }, '', ''],
])('reads the name from %j', (metadata, firstName, lastName) => {
  expect(nameFromUserMetadata(metadata)).toEqual({ firstName, lastName });
});
