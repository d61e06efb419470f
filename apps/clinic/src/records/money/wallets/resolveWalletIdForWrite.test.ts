import { afterAll, beforeAll, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { resolveWalletIdForWrite } from './resolveWalletIdForWrite';

const EURO_BOX = 'e0000000-0000-4000-8000-000000000000';
const DOLLAR_BOX = 'd0000000-0000-4000-8000-000000000000';
const UNKNOWN_BOX = 'f0000000-0000-4000-8000-000000000000';

let database: Awaited<ReturnType<typeof openTestDatabase>>;
beforeAll(async () => {
  database = await openTestDatabase();
  const { db } = database;
  await db
    .insertInto('wallets')
    .values([
      { id: EURO_BOX, currency: 'EUR' },
      { id: DOLLAR_BOX, currency: 'USD' },
    ])
    .execute();
  const row = { kind: 'paid_by_organization_to_organization_member', amount: 100, currency: 'USD' } as const;
  await db
    .insertInto('transactions')
    .values([
      // 100 USD, paid as 80 EUR.
      { ...row, id: 'in euros', preferred_display_currency: 'EUR', wallet_id: EURO_BOX },
      { ...row, id: 'by default', preferred_display_currency: null, wallet_id: null },
      { ...row, id: 'in an unknown box', preferred_display_currency: null, wallet_id: UNKNOWN_BOX },
    ])
    .execute();
});
afterAll(() => database.powersync.close());

it.each<[string, string | undefined, string | null | undefined, string, string | null | undefined]>([
  ['a form without wallets', undefined, undefined, 'USD', undefined],
  ['a form without wallets, the money stays in its box', 'in euros', undefined, 'EUR', undefined],
  ['a form without wallets, the money is now dollars', 'in euros', undefined, 'USD', null],
  ['a form without wallets, no box before', 'by default', undefined, 'EUR', undefined],
  ['a box of the currency', undefined, EURO_BOX, 'EUR', EURO_BOX],
  ['a box of another currency', undefined, EURO_BOX, 'USD', null],
  ['back to the default wallet', 'in euros', 'default:EUR', 'EUR', null],
  ['the default wallet of another currency', undefined, 'default:EUR', 'USD', null],
  ['no wallet at all', 'in euros', null, 'EUR', null],
  ['from one box to another', 'in euros', DOLLAR_BOX, 'USD', DOLLAR_BOX],
  ['a box that has not arrived here yet', undefined, UNKNOWN_BOX, 'USD', null],
  ['the same, where the money already lies', 'in an unknown box', UNKNOWN_BOX, 'USD', undefined],
  ['the same, with another currency', 'in an unknown box', UNKNOWN_BOX, 'EUR', null],
  ['a row that has not arrived here yet', 'nowhere', EURO_BOX, 'EUR', EURO_BOX],
])('chooses the wallet: %s', async (_case, transactionId, walletKey, walletCurrency, expected) => {
  expect(await resolveWalletIdForWrite(database.db, { walletKey, walletCurrency, transactionId })).toBe(expected);
});
