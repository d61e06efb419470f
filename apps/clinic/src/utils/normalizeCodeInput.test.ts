/*
 * Mixes Arabic, Persian and Western digits with a space and a hyphen.
 */
import { expect, it } from 'vitest';
import { normalizeCodeInput } from './normalizeCodeInput';

it('reads a code in any digits and groups', () => {
  expect(normalizeCodeInput('١٢٣ ۴۵۶-78')).toBe('12345678');
});
