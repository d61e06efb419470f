/*
 * Runs the wallet totals queries on a real test database that all tests share and only read.
 * `beforeAll` creates the indexes and stores `rows`, which mix counted transactions with ones that
 * must be left out; the tests then compare totals, counts of unknown kinds and the query plan. The
 * last test needs no database and covers how the default for credits is resolved.
 */
import type { StoredRow } from '@quorvelane/domain/tables';
import { addMilliseconds } from 'date-fns';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { createListIndexes } from '#/library/data/createListIndexes';
import { openTestDatabase } from '#test/openTestDatabase';
import { parseStoredIncludeCredits, resolveIncludeCredits } from './walletCredits';
import {
  createBuildUnknownKindCountsQuery,
  createBuildWalletTotalsByCurrencyQuery,
  createBuildWalletTotalsByWalletQuery,
} from './walletTotalsQueries';

let database: Awaited<ReturnType<typeof openTestDatabase>>;

/**
 * Months count from 0, so this is local midnight on 1 February. `JANUARY` is the last millisecond
 * before it and `FEBRUARY` the first moment that a total up to 31 January must leave out.
 */
const END_OF_JANUARY = new Date(2026, 1, 1);
const JANUARY = addMilliseconds(END_OF_JANUARY, -1).toISOString();
const FEBRUARY = END_OF_JANUARY.toISOString();

type Row = Partial<StoredRow<'transactions'>>;
const received = { kind: 'paid_by_patient_to_organization', preferred_display_currency: 'EUR' } as const;
/**
 * The rows of 1000 must not reach any total: they are unpaid, belong to another clinic, or have an
 * unknown or null kind. The row without an amount is left out too.
 */
const rows: Row[] = [
  { kind: 'paid_by_patient_as_credit', amount: 100 },
  { kind: 'patient_credit_applied_to_treatment', amount: 100, paid_at: FEBRUARY },
  { kind: 'paid_by_organization_as_expense', amount: 40 },
  { kind: 'transferred_out_of_wallet', amount: 30 },
  { kind: 'transferred_into_wallet', amount: 30, wallet_id: 'safe' },
  { ...received, id: 'in euros', amount: 110, wallet_id: 'euros' },
  { ...received, amount: 7 },
  { ...received, amount: 5, preferred_display_currency: 'USD' },
  { kind: 'paid_by_patient_to_organization', amount: 1000, paid_at: null },
  { kind: 'paid_by_patient_to_organization', amount: 1000, organization_id: 'other' },
  { kind: 'paid_by_patient_to_organization', amount: null },
  { kind: 'paid_by_insurer' as never, amount: 1000, wallet_id: 'safe' },
  { kind: null, amount: 1000 },
];

beforeAll(async () => {
  database = await openTestDatabase();
  await createListIndexes(database.powersync);
  for (const [index, row] of rows.entries()) {
    const common = { id: String(index), organization_id: 'clinic', currency: 'USD', paid_at: JANUARY } as const;
    // The row comes last so that its own fields, also a null `paid_at`, replace the common ones.
    await database.db
      .insertInto('transactions')
      .values({ ...common, ...row })
      .execute();
  }
  // Two amounts are recorded for the same transaction; the expected total of 100 shows that the
  // one updated last counts.
  const amounts = [
    { id: 'older', amount: 90, updated_at: '2026-01-01' },
    { id: 'newer', amount: 100, updated_at: '2026-01-02' },
  ];
  await database.db
    .insertInto('transaction_other_currency_amounts')
    .values(amounts.map((row) => ({ ...row, transaction_id: 'in euros', currency: 'EUR' })))
    .execute();
});
afterAll(() => database.powersync.close());

const byWallet = async (...options: [(Date | null)?, { includeCredits: boolean }?]) => {
  const totals = await createBuildWalletTotalsByWalletQuery('clinic', ...options)(database.db).execute();
  return Object.fromEntries(
    totals.map(({ wallet_id, currency, total, missing_count }) => [`${wallet_id} ${currency}`, [total, missing_count]]),
  );
};

it('counts a patient’s credit once: when it is left with the clinic, or when it is used', async () => {
  // The payment of 7 is to be shown in euros but has no euro amount, so it adds 0 to the total and
  // 1 to the missing rows.
  const others = { 'safe USD': [30, 0], 'euros EUR': [100, 0], 'null EUR': [0, 1] };
  // The default dollar wallet holds 100 - 40 - 30 + 5 = 35 either way, since the 100 counts once,
  // as deposit or as use.
  expect(await byWallet()).toEqual({ ...others, 'null USD': [35, 0] });
  expect(await byWallet(null, { includeCredits: true })).toEqual({ ...others, 'null USD': [35, 0] });
  const january = new Date(2026, 0, 31);
  // The credit was used in February, so up to 31 January only -40 - 30 + 5 = -65 remains. Counted
  // by deposit, the 100 is already there.
  expect(await byWallet(january)).toEqual({ ...others, 'null USD': [-65, 0] });
  expect(await byWallet(january, { includeCredits: true })).toEqual({ ...others, 'null USD': [35, 0] });

  // Across wallets, the dollars are 35 + 30 = 65: the transfer into the safe cancels out.
  const byCurrency = await createBuildWalletTotalsByCurrencyQuery('clinic')(database.db).execute();
  expect(byCurrency).toEqual([
    { currency: 'EUR', total: 100, missing_count: 1 },
    { currency: 'USD', total: 65, missing_count: 0 },
  ]);
});

it('tells of money that only a newer version can count', async () => {
  // The row with a null kind is not counted, because `not in` yields null for it in SQL.
  expect(await createBuildUnknownKindCountsQuery('clinic')(database.db).execute()).toEqual([
    { wallet_id: 'safe', currency: 'USD', unknown_count: 1 },
  ]);
});

it('reads only an index, since a clinic has hundreds of thousands of transactions', async () => {
  for (const build of [createBuildWalletTotalsByWalletQuery('clinic'), createBuildUnknownKindCountsQuery('clinic')]) {
    const { sql, parameters } = build(database.db).compile();
    const plan = await database.powersync.getAll<{ detail: string }>(`explain query plan ${sql}`, [...parameters]);
    const reads = plan.map(({ detail }) => detail).filter((detail) => detail.includes('ps_data__transactions'));
    // One search is expected for each half of the `union all`. A plan that scans the table or
    // looks up its rows would read differently and fail here.
    expect(reads).toEqual([
      expect.stringContaining('SEARCH ps_data__transactions USING COVERING INDEX wallet_totals'),
      expect.stringContaining('SEARCH ps_data__transactions USING COVERING INDEX wallet_totals'),
    ]);
  }
});

// The limit is inclusive, to the second. A missing or unreadable date counts as an old clinic,
// since comparing an invalid date gives false. A stored 0 is a choice and outweighs the clinic's
// age, unlike null.
it.each([
  [null, '2026-10-15T23:59:59Z', false],
  [null, '2026-10-16T00:00:00Z', true],
  [null, null, false],
  [null, 'someday', false],
  [0, '2026-12-01T00:00:00Z', false],
  [1, '2020-01-01T00:00:00Z', true],
])('counts deposits by what the clinic chose, %s, or by its age, %s: %s', (stored, createdAt, expected) => {
  expect(resolveIncludeCredits(parseStoredIncludeCredits(stored), createdAt)).toBe(expected);
});
