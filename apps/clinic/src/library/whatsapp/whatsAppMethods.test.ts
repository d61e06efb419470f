/*
 * Covers the choice of a method, the writing of phone numbers and the finished link, all as tables
 * of plain inputs and results.
 */
import { expect, it } from 'vitest';
import { buildWhatsAppUrl, toWhatsAppPhone } from './whatsAppChat';
import { resolveWhatsAppMethod, type WhatsAppMethod } from './whatsAppMethods';

const both: WhatsAppMethod[] = ['app', 'web'];

// Columns are the available methods, the stored choice, whether the browser is preferred, and the
// expected method.
it.each<[WhatsAppMethod[], WhatsAppMethod | null, boolean, WhatsAppMethod]>([
  [both, 'app', true, 'app'],
  [both, null, true, 'web'],
  [both, null, false, 'app'],
  // What was chosen on a computer means nothing on a phone.
  [['app'], 'web', true, 'app'],
  [['web'], 'app', false, 'web'],
])('of %j, with %s chosen and the browser preferred: %s, it takes %s', (available, stored, preferWeb, method) => {
  expect(resolveWhatsAppMethod({ available, stored, preferWeb })).toBe(method);
});

// The last input is no full number, so it takes the fallback: Arabic digits become Western ones
// and everything else is removed, which leaves 123.
it.each([
  ['+963 933 123 456', '963933123456'],
  ['٠٩٣٣١٢٣٤٥٦', '963933123456'],
  ['تحويلة ١٢-3', '123'],
])('writes to %s as %s', (phone, digits) => {
  expect(toWhatsAppPhone(phone)).toBe(digits);
});

// The phone precedes the text whatever the order of the keys, and a link without parameters has no
// question mark.
it.each<[WhatsAppMethod, Parameters<typeof buildWhatsAppUrl>[1], string]>([
  ['app', {}, 'whatsapp://send'],
  ['app', { text: 'a b&c' }, 'whatsapp://send?text=a+b%26c'],
  ['web', { text: 'x', phone: '+963933123456' }, 'https://web.whatsapp.com/send?phone=963933123456&text=x'],
])('opens %s with %j at %s', (method, chat, url) => {
  expect(buildWhatsAppUrl(method, chat)).toBe(url);
});
