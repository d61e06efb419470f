/*
 * Runs a table of wallets and money rows through `buildWalletCards` and compares the resulting
 * cards as short strings. Small factories make the rows, and `cards` fills in empty lists and
 * plain callbacks, so that a case names only the data it is about. The whole array is compared, so
 * a case fails on a wrong order as well as on a wrong title, total or mark.
 */
import { expect, it } from 'vitest';
import { buildWalletCards } from './buildWalletCards';

const CURRENCIES = ['USD', 'SYP_adjusted2026'];
type Given = Parameters<typeof buildWalletCards>[0];

const wallet = (id: string, currency = 'USD', archived_at: string | null = null) => ({
  id,
  name: id,
  currency,
  archived_at,
});
/**
 * A null `wallet_id` means the default wallet of the currency. An id that no custom wallet has,
 * such as 'gone', leads to a card with the fallback name.
 */
const money = (wallet_id: string | null, total: number, currency = 'USD', missing_count = 0) => ({
  wallet_id,
  currency,
  total,
  missing_count,
});
const unknown = (wallet_id: string | null, currency = 'USD') => ({ wallet_id, currency, unknown_count: 1 });

/** Each card as its title and its total, with a mark where something isn't counted. */
const cards = (given: Partial<Given>) =>
  buildWalletCards({
    totalRows: [],
    unknownKindRows: [],
    customWallets: [],
    // Currencies outside the list share rank 99, which leaves their order to the comparison of
    // codes: EUR comes before TRY in the last case.
    currencyCardRank: (currency) => (CURRENCIES.includes(currency) ? CURRENCIES.indexOf(currency) : 99),
    defaultTitle: (currency) => currency,
    customTitle: ({ name, currency }) => `${name}/${currency}`,
    ...given,
  }).map(
    ({ title, total, unknownKindCount, missingAmountCount }) =>
      `${title} ${total}${unknownKindCount + missingAmountCount > 0 ? '!' : ''}`,
  );

/**
 * The builder asks only whether `archived_at` is set, so the date itself doesn't matter.
 */
const archived = wallet('old', 'USD', '2026-01-01');

it.each<[string, Partial<Given>, string[]]>([
  ['no wallet', {}, []],
  ['a wallet in which nothing has been yet', { customWallets: [wallet('box')] }, ['box/USD 0']],
  ['an archived one without money', { customWallets: [archived], totalRows: [money('old', 0.004)] }, []],
  ['an archived one with money', { customWallets: [archived], totalRows: [money('old', 3)] }, ['old/USD 3']],
  [
    'an archived one with money that can’t be counted',
    { customWallets: [archived], unknownKindRows: [unknown('old')] },
    ['old/USD 0!'],
  ],
  [
    'an archived one with a missing amount',
    { customWallets: [archived], totalRows: [money('old', 0, 'USD', 2)] },
    ['old/USD 0!'],
  ],
  ['what rounding left of old pounds', { totalRows: [money(null, 0.5, 'SYP')] }, []],
  ['a debt in old pounds', { totalRows: [money(null, -1, 'SYP')] }, ['SYP -1']],
  ['money that only a newer version can count', { unknownKindRows: [unknown(null)] }, ['USD 0!']],
  [
    'euros in a wallet of dollars',
    { customWallets: [wallet('box')], totalRows: [money('box', 5), money('box', 7, 'EUR'), money(null, 1, 'EUR')] },
    ['box/USD 5', 'EUR 8'],
  ],
  [
    'all in the clinic’s order',
    {
      customWallets: [wallet('b'), wallet('a'), wallet('pounds', 'SYP_adjusted2026')],
      totalRows: [
        money('gone', 1),
        money(null, 2, 'TRY'),
        money(null, 3, 'SYP_adjusted2026'),
        money('a', 4),
        money(null, 5, 'EUR'),
        money(null, 6),
      ],
    },
    ['USD 6', 'b/USD 0', 'a/USD 4', 'محفظة/USD 1', 'SYP_adjusted2026 3', 'pounds/SYP_adjusted2026 0', 'EUR 5', 'TRY 2'],
  ],
])('makes the cards of %s', (_, given, expected) => {
  expect(cards(given)).toEqual(expected);
});
