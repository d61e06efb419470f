/*
 * Checks the translation of old links: null when there is nothing old, present names win over old
 * ones, the first of repeated values is used, and abolished filters disappear.
 */
import { expect, it } from 'vitest';
import { translateLegacyPatientTransactionsQuery } from './translateLegacyPatientTransactionsQuery';

it.each([
  [{ xFrom: '2026-12-01', tab: 'a' }, null],
  [
    { transactionType: 'expense', startDate: '2026-12-01' },
    { xType: 'expense', xFrom: '2026-12-01' },
  ],
  [{ transactionType: 'expense', xType: 'income' }, { xType: 'income' }],
  [
    { endDate: ['2026-12-02', '2026-12-03'], tab: 'a', treatment: undefined },
    { xTo: '2026-12-02', tab: 'a' },
  ],
  [{ patient: '7', beneficiary: '8' }, {}],
])('translates %j into %j', (query, expected) => {
  // Unrelated parameters such as `tab` must survive.
  expect(translateLegacyPatientTransactionsQuery(query)).toEqual(expected);
});
