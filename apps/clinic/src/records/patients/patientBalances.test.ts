/*
 * Checks which stored amounts count as credit and which as unpaid, and that JSON which can't be
 * read counts as none.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { creditsOf, unpaidOf } from './patientBalances';

afterEach(() => vi.restoreAllMocks());

it('leaves out amounts that are too small to show', () => {
  const amounts = [
    { currency: 'USD', amount: 0.004 },
    { currency: 'USD', amount: -5 },
    { currency: 'SYP', amount: 0.5 },
    { currency: 'SYP', amount: 1 },
    { currency: 'EUR', amount: 0.5 },
  ];
  const shown = (entries: readonly { currency: string; amount: number }[]) =>
    entries.map(({ currency, amount }) => `${amount} ${currency}`);
  // Half a Syrian pound is dropped from the credit but stays in what is unpaid, while 0.5 EUR
  // passes both.
  expect(shown(creditsOf(JSON.stringify(amounts)))).toEqual(['1 SYP', '0.5 EUR']);
  expect(shown(unpaidOf(JSON.stringify(amounts)))).toEqual(['0.5 SYP', '1 SYP', '0.5 EUR']);
});

it('reads unreadable JSON as no amounts', () => {
  expect(unpaidOf('{')).toEqual([]);
  expect(creditsOf(undefined)).toEqual([]);
});
