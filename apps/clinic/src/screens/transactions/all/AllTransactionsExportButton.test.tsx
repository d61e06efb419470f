/*
 * Exports the ledger through the real button and reads the resulting file back. The tests look at
 * its two ends: the closing rows, which hold sums, and the head, which says when rights leave
 * something out. All of them start from the same few transactions, each there to be counted or
 * left out for a different reason.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { EMPTY_TRANSACTION_FILTERS, type TransactionFilters } from '#/records/ledger/transactionFilters';
import { createBuildWalletTotalsByWalletQuery } from '#/records/money/walletTotals/walletTotalsQueries';
import { openTestClinic } from '#test/openTestClinic';
import { exportCsv } from '#test/savedCsv';
import { AllTransactionsExportButton } from './AllTransactionsExportButton';

// The file goes to the test module instead of the device, and `exportCsv` comes from that same
// module.
vi.mock('#/device/saveFile', () => import('#test/savedCsv'));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
const [MARCH, APRIL] = ['2026-03-10T12:00:00.000Z', '2026-04-10T12:00:00.000Z'];
const ofClinic = { organization_id: 'clinic' };

beforeEach(async () => {
  clinic = await openTestClinic();
  await clinic.insert('organizations', { id: 'clinic', created_at: '2020-01-01' });
  await clinic.insert('wallets', { id: 'safe', ...ofClinic, name: 'الخزنة', currency: 'USD' });
  // No wallet is named here, so these transactions fall to the default wallet of their currency.
  // Only 'in' names the safe, and 'due' has no payment date, so its 999 must not show up in any
  // sum.
  const money = { ...ofClinic, currency: 'USD', paid_at: MARCH };
  await clinic.insert(
    'transactions',
    { ...money, id: 'paid', kind: 'paid_by_patient_to_organization', amount: 500 },
    { ...money, id: 'deposit', kind: 'paid_by_patient_as_credit', amount: 200 },
    { ...money, id: 'credit', kind: 'patient_credit_applied_to_treatment', amount: 70, paid_at: APRIL },
    { ...money, id: 'rent', kind: 'paid_by_organization_as_expense', amount: 300.1, paid_at: APRIL },
    { ...money, id: 'due', kind: 'paid_by_patient_to_organization', amount: 999, paid_at: null },
    { ...money, id: 'surplus', kind: 'added_to_organization_capital', amount: 1.2 },
    { ...money, id: 'out', kind: 'transferred_out_of_wallet', amount: 40 },
    { ...money, id: 'in', kind: 'transferred_into_wallet', amount: 40, wallet_id: 'safe' },
    // Priced in euros, handed over in dollars.
    {
      ...money,
      id: 'mixed',
      kind: 'paid_by_patient_to_organization',
      amount: 9,
      currency: 'EUR',
      preferred_display_currency: 'USD',
    },
  );
  // What was handed over for 'mixed': the wallet's sum takes these 10 dollars, not the 9 euros of
  // the price.
  await clinic.insert('transaction_other_currency_amounts', {
    id: 'other',
    transaction_id: 'mixed',
    currency: 'USD',
    amount: 10,
    updated_at: MARCH,
  });
});
afterEach(() => clinic.close());

const exportWith = async (chosen: Partial<TransactionFilters> = {}) => {
  const user = await clinic.show(
    <AllTransactionsExportButton
      filters={{ ...EMPTY_TRANSACTION_FILTERS, ...chosen }}
      searchText=""
      sort="recentlyPaid"
      // The currency of the list's daily totals, which is not that of the wallets.
      displayCurrency={chosen.walletKeys ? 'EUR' : 'USD'}
      isEmpty={false}
    />,
  );
  const { head, rows } = await exportCsv(user);
  // Rows of transactions have a number under '#'; those without one are the sums at the end.
  return { head, last: rows.filter((row) => !row['#']) };
};

it.each([0, 1])('ends the file of a wallet with what its card shows, if deposits count: %s', async (includeCredits) => {
  await clinic.insert('organization_preferences', {
    id: 'preferences',
    ...ofClinic,
    wallet_include_credits: includeCredits,
  });
  // The wallet cards' own query, run on the same data, so that the file is held against the cards
  // and not just against figures written here.
  const build = createBuildWalletTotalsByWalletQuery('clinic', null, { includeCredits: includeCredits === 1 });
  const cards = await build(clinic.db).execute();
  const { last } = await exportWith({ walletKeys: ['default:USD', 'safe'] });
  const sums = last.map((row) => [row.النوع, Number(row.المبلغ), row.العملة]);
  // With deposits counted: 500 + 10 + 200 − 300.1 + 1.2 − 40 = 371.1. Without them, the 70 applied
  // to a treatment counts in place of the 200 deposited, which gives 241.1. Counting both would
  // count the same credit twice.
  const inDefault = 500 + 10 + (includeCredits ? 200 : 70) - 300.1 + 1.2 - 40;
  expect(sums).toEqual([
    ['حركة المحفظة', Number(inDefault.toFixed(2)), 'دولار أمريكي'],
    ['حركة المحفظة', 40, 'دولار أمريكي'],
  ]);
  // Both sides are sorted because the order of the cards doesn't matter here. The default sort
  // compares numbers as text, which does no harm as it is the same on both sides.
  expect(cards.map(({ total }) => Number(total.toFixed(2))).sort()).toEqual(sums.map(([, sum]) => sum).sort());
});

it('says so if the sum of a wallet is that of a period, or of chosen transactions', async () => {
  // Only April's transactions are left: 70 − 300.1 = −230.1. No preferences are stored in this
  // test, and the applied credit counts.
  const april = { walletKeys: ['default:USD'], startDate: '2026-04-01T00:00:00.000Z' };
  const [ofPeriod] = (await exportWith(april)).last;
  expect(ofPeriod).toMatchObject({ النوع: 'حركة المحفظة في هذه الفترة', المبلغ: '-230.1' });
});

// The sum is the deposit of 200 alone; the 70 applied from credit isn't added to it.
it('adds up deposits where the file has nothing else', async () => {
  const { last } = await exportWith({ transactionTypes: ['credit'] });
  expect(last).toMatchObject([{ النوع: 'مجموع الإيداعات', المبلغ: '200' }]);
});

const PART = 'تظهر هنا المعاملات التي تسمح بها صلاحيات';
// A refused right matters only if the filters would have let its transactions in: without the
// right to expenses, a file of income alone is still whole. A doctor who can't read the
// transactions of others gets a part even of the income.
it.each<[string, string[], Partial<TransactionFilters>, boolean]>([
  ['the owner', [], {}, false],
  ['somebody without expenses', ['non_own_org_expenses.read'], {}, true],
  ['somebody without transfers', ['wallet_transfers.read'], {}, true],
  ['somebody without expenses', ['non_own_org_expenses.read'], { transactionTypes: ['income'] }, false],
  ['a doctor', ['non_own_transactions.read'], { transactionTypes: ['income'] }, true],
])('says in the file of %s without %j whether it has only a part of %j: %s', async (_, refused, filters, isPart) => {
  // Rights are refused before the button is shown, so that the export runs under them from the
  // start.
  for (const right of refused) clinic.refused.add(right);
  const { head } = await exportWith(filters);
  expect(head.includes(PART)).toBe(isPart);
});
