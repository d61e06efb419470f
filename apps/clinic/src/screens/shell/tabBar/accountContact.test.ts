/*
 * Checks that the e-mail address wins over the phone number, which gets a plus sign and
 * left-to-right isolation, and that neither gives "".
 */
import { isolateLtr } from '@quorvelane/domain/arabic';
import { expect, it } from 'vitest';
import { accountContact } from './accountContact';

it('names an account without an e-mail address by its phone number', () => {
  expect(accountContact({ email: '', phone: '963944123456' })).toBe(isolateLtr('+963944123456'));
  expect(accountContact({ email: 'rana@clinic.test', phone: '963944123456' })).toBe('rana@clinic.test');
  expect(accountContact({})).toBe('');
});
