/*
 * Checks that wallet keys can be built and read back for both kinds of wallet.
 */
import { expect, it } from 'vitest';
import { defaultWalletKey, parseWalletKey, walletIdForKey, walletKeyOf, withWalletKey } from './walletKeys';

const BOX = 'e0000000-0000-4000-8000-000000000000';

it('tells custom wallets from default wallets', () => {
  expect(parseWalletKey(defaultWalletKey('SYP_adjusted2026'))).toEqual({
    kind: 'default',
    currency: 'SYP_adjusted2026',
  });
  expect(parseWalletKey(BOX)).toEqual({ kind: 'custom', walletId: BOX });
  // An empty id counts as no id, like null, so both give a default key, which leads back to a null
  // id.
  expect(['', null, BOX].map((id) => walletIdForKey(walletKeyOf(id, 'USD')))).toEqual([null, null, BOX]);
  expect(walletKeyOf('', 'USD')).toBe('default:USD');
  expect([BOX, null].map((wallet_id) => withWalletKey({ wallet_id }))).toEqual([
    { wallet_id: BOX, wallet_key: BOX },
    { wallet_id: null },
  ]);
});
