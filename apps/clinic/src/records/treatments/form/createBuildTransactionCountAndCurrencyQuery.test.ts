/*
 * Tests the payment query against a test database, and separately, with plain values, the rule
 * that derives the allowed currencies from its rows.
 */
import { expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import {
  createBuildTransactionCountAndCurrencyQuery,
  currenciesAfter,
} from './createBuildTransactionCountAndCurrencyQuery';

it('counts the payments of a treatment by currency, and returns no rows without an id', async () => {
  const { db } = await openTestDatabase();
  // The last two rows belong to another treatment and to none, so they would show up in the result
  // if the filter failed.
  const rows = [
    { id: '1', treatment_id: 'crown', currency: 'USD' },
    { id: '2', treatment_id: 'crown', currency: 'USD' },
    { id: '3', treatment_id: 'crown', currency: 'SYP' },
    { id: '4', treatment_id: 'cleaning', currency: 'EUR' },
    { id: '5', treatment_id: null, currency: 'EUR' },
  ];
  // The rows hold just the columns that matter here, hence the cast past the table's type.
  await db
    .insertInto('transactions')
    .values(rows as never)
    .execute();
  const paid = (id?: string) => createBuildTransactionCountAndCurrencyQuery(id)(db).execute();
  // The order counts too: `toEqual` compares arrays by position.
  expect(await paid('crown')).toEqual([
    { count: 1, currency: 'SYP' },
    { count: 2, currency: 'USD' },
  ]);
  expect(await paid()).toEqual([]);
});

// An empty string and null both stand for a treatment without a currency. Undefined as the result
// means no limit.
it.each<[string, (string | null)[], string | null, string[] | undefined]>([
  ['any currency without payments', [], 'USD', undefined],
  ['only its own after a payment', ['USD', 'SYP'], 'USD', ['USD']],
  ['only its own after a payment without a currency', [null], 'USD', ['USD']],
  ['that of the payment if it had none', ['EUR'], '', ['EUR']],
  ['any if neither has one', [null], null, undefined],
])('allows a treatment %s', (_, paid, stored, possible) => {
  const payments = paid.map((currency) => ({ currency }));
  expect(currenciesAfter(payments, stored)).toEqual(possible);
});
