/*
 * Checks how currencies and wallets become the rows of a picker, which row counts as chosen, and
 * when another currency replaces the wallet. The cases share one context with two dollar wallets,
 * one of them archived, and one in euros. Single cases spread it to choose another wallet.
 */
import { expect, it } from 'vitest';
import { ensureSelectedCurrencyOption } from './currencyOptions';
import {
  buildWalletSelectItems,
  reconcileWalletKey,
  selectedWalletItem,
  type WalletContext,
} from './walletSelectItems';

const usd = { value: 'USD', label: 'دولار أمريكي', narrowLabel: 'دولار' };
const eur = { value: 'EUR', label: 'يورو', narrowLabel: 'يورو' };
const context: WalletContext = {
  wallets: [
    { id: 'safe', name: 'الخزنة', currency: 'USD', archived: false },
    { id: 'old', name: 'القديمة', currency: 'USD', archived: true },
    { id: 'euro', name: 'صندوق اليورو', currency: 'EUR', archived: false },
  ],
  walletKey: 'safe',
  defaultWalletKey: (currency) => `default:${currency}`,
};

it('lists each currency’s wallets under its name, and an archived one only while it is chosen', () => {
  const texts = (walletKey: string) =>
    buildWalletSelectItems([usd], { ...context, walletKey }, true).map(({ textValue }) => textValue);
  // The second text is the currency's header, which is mapped like the wallets.
  expect(texts('safe')).toEqual(['بدون عملة', 'دولار أمريكي', 'المحفظة الافتراضية (دولار)', 'الخزنة (دولار)']);
  expect(texts('old').at(-1)).toBe('القديمة (دولار) · مؤرشفة');
});

it('shows the chosen wallet, or the default one of the currency', () => {
  const items = buildWalletSelectItems([usd, eur], context, true);
  expect(selectedWalletItem(items, 'safe', 'USD')?.narrowLabel).toBe('الخزنة (دولار)');
  // The chosen wallet is in dollars, so no euro choice has its key and the default one is taken.
  expect(selectedWalletItem(items, 'safe', 'EUR')?.key).toBe('default:EUR');
  expect(selectedWalletItem(items, 'safe', '')).toBeUndefined();
});

it('replaces the wallet by the currency’s default one only if the currency has changed', () => {
  expect(reconcileWalletKey(context, 'USD')).toBe('safe');
  // Being archived doesn't matter here: only the id and the currency are compared.
  expect(reconcileWalletKey({ ...context, walletKey: 'old' }, 'USD')).toBe('old');
  expect(reconcileWalletKey(context, 'EUR')).toBe('default:EUR');
  expect(reconcileWalletKey(context, '')).toBeUndefined();
});

it('keeps the selected currency among the options if it is no longer offered', () => {
  const kept = ensureSelectedCurrencyOption([usd], 'EUR', [usd, eur]);
  expect(kept).toEqual([usd, eur]);
  // Expects the same array, not a copy, when the currency is already among the options.
  expect(ensureSelectedCurrencyOption(kept, 'EUR', [eur])).toBe(kept);
});
