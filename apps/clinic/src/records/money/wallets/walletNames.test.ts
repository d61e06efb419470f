/*
 * Checks when a wallet's name counts as taken within its currency, and which locales count as
 * Syrian.
 */
import { expect, it } from 'vitest';
import { findWalletNameClash, isSyrianLocale } from './walletNames';

const wallet = (id: string, name: string, currency: string, archived_at: string | null = null) => ({
  id,
  name,
  currency,
  archived_at,
});
const wallets = [
  wallet('box', 'Main Box', 'USD'),
  wallet('cash', 'Cash', 'USD', '2026-01-01'),
  wallet('bank', 'Bank', 'EUR'),
];

type Asked = Partial<Parameters<typeof findWalletNameClash>[0]>;
// Each case overrides parts of the usual question below. "bank" is free, for example, because the
// question is about USD and that wallet holds EUR.
it.each<[string, Asked, ReturnType<typeof findWalletNameClash>]>([
  ['another spelling of the same name', { name: '  main   BOX ' }, 'wallet'],
  ['the name of an archived wallet', { name: 'cash' }, 'archived_wallet'],
  ['the name of a wallet in another currency', { name: 'bank' }, null],
  ['its own name', { name: 'Main Box', excludeWalletId: 'box' }, null],
  ['the name of the default wallet', { name: 'reception' }, 'default_wallet'],
  ['the default wallet’s own name', { name: 'Reception', isDefault: true }, null],
  ['the name of another wallet, for the default wallet', { name: 'main box', isDefault: true }, 'wallet'],
  ['nothing', { name: '  ' }, null],
  ['a name before a currency is chosen', { name: 'Main Box', currency: null }, null],
])('says whether %s is taken', (_, asked, expected) => {
  // Spread first, so that a case can replace the currency with null as well.
  const usual = { name: '', currency: 'USD', wallets, defaultWalletName: 'Reception' };
  expect(findWalletNameClash({ ...usual, ...asked })).toBe(expected);
});

it('knows Syria by the region, however it is written', () => {
  // "ar-SYR" fails because the region must end after SY, and "en-SY" because the language must be
  // Arabic.
  const locales = ['ar-SY', 'ar_SY', 'AR-sy', 'ar-SY-u-nu-latn', 'ar', 'ar-SYR', 'en-SY'];
  expect(locales.filter(isSyrianLocale)).toEqual(['ar-SY', 'ar_SY', 'AR-sy', 'ar-SY-u-nu-latn']);
});
