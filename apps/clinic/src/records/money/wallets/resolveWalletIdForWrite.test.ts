/*
 * Runs one table of cases through resolveWalletIdForWrite. The outcome is a wallet id, null for
 * the default wallet, or undefined to leave the stored one. The cases only read, so they share one
 * database that is filled once.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { resolveWalletIdForWrite } from './resolveWalletIdForWrite';

const EURO_WALLET = 'e0000000-0000-4000-8000-000000000000';
const DOLLAR_WALLET = 'd0000000-0000-4000-8000-000000000000';
/**
 * Never inserted into `wallets`, though a transaction below refers to it, as when the payment was
 * synced before its wallet.
 */
const UNKNOWN_WALLET = 'f0000000-0000-4000-8000-000000000000';

let database: Awaited<ReturnType<typeof openTestDatabase>>;
beforeAll(async () => {
  database = await openTestDatabase();
  const { db } = database;
  await db
    .insertInto('wallets')
    .values([
      { id: EURO_WALLET, currency: 'EUR' },
      { id: DOLLAR_WALLET, currency: 'USD' },
    ])
    .execute();
  // The currency is USD in each row; only the first has another display currency, so its wallet
  // holds EUR while the others count as USD.
  const row = { kind: 'paid_by_organization_to_organization_member', amount: 100, currency: 'USD' } as const;
  await db
    .insertInto('transactions')
    .values([
      // 100 USD, paid as 80 EUR.
      { ...row, id: 'in euros', preferred_display_currency: 'EUR', wallet_id: EURO_WALLET },
      { ...row, id: 'by default', preferred_display_currency: null, wallet_id: null },
      { ...row, id: 'in an unknown wallet', preferred_display_currency: null, wallet_id: UNKNOWN_WALLET },
    ])
    .execute();
});
afterAll(() => database.powersync.close());

type Key = string | null | undefined;

// Without a wallet field, the stored wallet stays while the currency fits: 'in euros' with EUR
// gives undefined, with USD null. A row already in the default wallet has nothing to correct, so a
// new currency gives undefined. An unknown wallet is kept only for a row that is already in it and
// whose currency is unchanged.
it.each<[change: string, transactionId: string | undefined, walletKey: Key, currency: string, stored: Key]>([
  ['a new row of a form without wallets', undefined, undefined, 'USD', undefined],
  ['a form without wallets, where the wallet still fits', 'in euros', undefined, 'EUR', undefined],
  ['a form without wallets, where the currency was changed', 'in euros', undefined, 'USD', null],
  ['a form without wallets, for a row in the default wallet', 'by default', undefined, 'EUR', undefined],
  ['a wallet of the currency', undefined, EURO_WALLET, 'EUR', EURO_WALLET],
  ['a wallet of another currency', undefined, EURO_WALLET, 'USD', null],
  ['back to the default wallet', 'in euros', 'default:EUR', 'EUR', null],
  ['the default wallet of another currency', undefined, 'default:EUR', 'USD', null],
  ['no wallet at all', 'in euros', null, 'EUR', null],
  ['from one wallet to another', 'in euros', DOLLAR_WALLET, 'USD', DOLLAR_WALLET],
  ['a wallet that has not arrived here yet', undefined, UNKNOWN_WALLET, 'USD', null],
  ['the same, where the money already lies', 'in an unknown wallet', UNKNOWN_WALLET, 'USD', undefined],
  ['the same, with another currency', 'in an unknown wallet', UNKNOWN_WALLET, 'EUR', null],
  ['a row that has not arrived here yet', 'nowhere', EURO_WALLET, 'EUR', EURO_WALLET],
])('stores the right wallet, or changes none: %s', async (_, transactionId, walletKey, walletCurrency, stored) => {
  // `toBe` tells null from undefined, which matters here: one moves the money to the default
  // wallet, the other changes nothing.
  expect(await resolveWalletIdForWrite(database.db, { walletKey, walletCurrency, transactionId })).toBe(stored);
});
