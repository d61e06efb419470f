/*
 * Runs the balance query on a test database and compares four sums for each currency. The first
 * table of cases covers filters without dates, the second covers periods under both ways of
 * counting payments. All cases share one database, which is emptied and given its two treatments
 * again before each.
 */
import type { StoredRow } from '@quorvelane/domain/tables';
import { afterAll, beforeEach, expect, it } from 'vitest';
import type { PaidBasis } from '#/screens/transactions/accounts/balance/usePaidBasis';
import { openTestDatabase } from '#test/openTestDatabase';
import type { LabBalanceScope, LabTransactionsFilters } from '../labPage';
import { createBuildLabBalanceQuery } from './createBuildLabBalanceQuery';

const { db, insert, powersync } = await openTestDatabase();
afterAll(() => powersync.close());
beforeEach(async () => {
  // These are the tables that the query reads; a row left in one would change the sums of the next
  // case.
  for (const table of ['treatments', 'lab_work_items', 'transactions', 'transaction_other_currency_amounts'] as const) {
    await db.deleteFrom(table).execute();
  }
  // The patient filter reaches work through its treatment: `rana` has only what is ordered for
  // `plate`.
  await insert('treatments', { id: 'crown', patient_profile_id: 'samer' }, { id: 'plate', patient_profile_id: 'rana' });
});

/**
 * Months count from zero in `Date`, so November is 10.
 */
const [OCTOBER, NOVEMBER, DECEMBER] = [9, 10, 11];
/**
 * Noon keeps a moment well away from the bounds of its day.
 */
const at = (month: number, day: number) => new Date(2025, month, day, 12).toISOString();
/**
 * Day 0 of the next month is the last day of this one: `whole(NOVEMBER)` runs from 1 to 30
 * November.
 */
const whole = (month: number) => ({ from: new Date(2025, month, 1), to: new Date(2025, month + 1, 0) });

const order = (id: string, amount: number, given: Partial<StoredRow<'lab_work_items'>> = {}) =>
  insert('lab_work_items', {
    id,
    lab_id: 'sham',
    treatment_id: 'crown',
    name: 'زيركون',
    amount,
    currency: 'USD',
    created_at: at(OCTOBER, 5),
    ...given,
  });
/**
 * Numbers the payments so that their ids differ. A case that must refer to a payment gives its own
 * id through `given`.
 */
let count = 0;
const pay = (
  lab_work_item_id: string,
  amount: number,
  paid_at: string | null,
  given: Partial<StoredRow<'transactions'>> = {},
) =>
  insert('transactions', {
    id: `row${count++}`,
    kind: 'paid_by_organization_as_expense',
    lab_work_item_id,
    amount,
    currency: 'USD',
    paid_at,
    ...given,
  });

type Sums = [cost: number, paid: number, periodCost: number, periodPaid: number];
/**
 * A currency without any listed work is missing from the result instead of standing at zero,
 * because the rows are grouped by currency.
 */
const balance = async (scope?: LabBalanceScope, basis?: PaidBasis) =>
  Object.fromEntries(
    (await createBuildLabBalanceQuery('sham', scope, basis)(db).execute()).map((row): [string, Sums] => [
      row.currency,
      [row.total_cost, row.total_paid, row.period_cost, row.period_paid],
    ]),
  );
const payments = (filters: LabTransactionsFilters): LabBalanceScope => ({ tab: 'transactions', filters });

// Without filters, USD costs 100 + 250 = 350, of which 130 is paid. Filters on payments without
// dates list only work that has a dated payment, so `owed` falls out and USD becomes 100 and 130.
// The name in the last case belongs to `owed` alone, hence the empty result.
it.each<[string, LabBalanceScope | undefined, Record<string, Sums>]>([
  ['the whole account', undefined, { EUR: [80, 11, 80, 11], USD: [350, 130, 350, 130] }],
  [
    'work that is not paid in full',
    { tab: 'work-items', filters: { paymentStatuses: ['unpaid', 'partially-paid'] } },
    { EUR: [80, 11, 80, 11], USD: [250, 0, 250, 0] },
  ],
  ['payments in a currency', payments({ currency: 'USD' }), { USD: [100, 130, 100, 130] }],
  ['payments for a patient', payments({ patientIds: ['rana'] }), { EUR: [80, 11, 80, 11] }],
  ['payments for a treatment', payments({ treatmentId: 'plate' }), { EUR: [80, 11, 80, 11] }],
  ['payments for work of a name', payments({ services: ['جسر'] }), {}],
])('adds up %s', async (_, scope, expected) => {
  expect(await balance(scope)).toEqual({});
  await order('too much', 100);
  await pay('too much', 130, at(OCTOBER, 6));
  await order('owed', 250, { name: 'جسر' });
  // Without a date this isn't a payment yet, so the work still counts as unpaid.
  await pay('owed', 250, null);
  await order('in euros', 80, { currency: 'EUR', treatment_id: 'plate' });
  // Counts as 11 towards the work in euros, by the converted amount stored below. The 9 in SYP has
  // no amount in euros and adds nothing.
  await pay('in euros', 12, at(OCTOBER, 6), { id: 'in dollars' });
  await pay('in euros', 9, at(OCTOBER, 6), { currency: 'SYP' });
  const converted = { id: 'converted', transaction_id: 'in dollars', currency: 'EUR', amount: 11 };
  await insert('transaction_other_currency_amounts', converted);
  // Neither this nor the next order may add its 1000: one belongs to another lab, the other names
  // a treatment that isn't in the table.
  await order('of another lab', 1000, { lab_id: 'nour' });
  await order('of a deleted treatment', 1000, { treatment_id: 'gone' });
  await pay('of a deleted treatment', 1000, at(OCTOBER, 6));
  expect(await balance(scope)).toEqual(expected);
});

// November by `paidAt`: 100 + 40 is charged by its end and 50 + 50 paid, while within it 40 is
// charged and 100 paid. By `work` only the 50 for November's own work counts within it. That way a
// period can exceed the total: until November it gives 140 against 100, since the 40 paid in
// December is for October's work.
it.each<[string, LabTransactionsFilters, paidAt: Sums | undefined, work: Sums | undefined]>([
  ['October', { dates: whole(OCTOBER) }, [100, 0, 100, 0], [100, 0, 100, 90]],
  ['November', { dates: whole(NOVEMBER) }, [140, 100, 40, 100], [140, 100, 40, 50]],
  ['December', { dates: whole(DECEMBER) }, [200, 140, 60, 40], [200, 140, 60, 0]],
  [
    'all since November',
    { dates: { from: whole(NOVEMBER).from, to: null } },
    [200, 140, 100, 140],
    [200, 140, 100, 50],
  ],
  ['all until November', { dates: { from: null, to: whole(NOVEMBER).to } }, [140, 100, 140, 100], [140, 100, 140, 140]],
  ['a month before all', { dates: whole(OCTOBER - 1) }, undefined, undefined],
  ['November, of a patient', { dates: whole(NOVEMBER), patientIds: ['rana'] }, undefined, undefined],
])('adds up what was charged and paid: %s', async (_, filters, paidAt, work) => {
  await order('october', 100);
  await pay('october', 50, at(NOVEMBER, 1));
  await pay('october', 40, at(DECEMBER, 1));
  // Paid in advance: charged with its first payment.
  await order('november', 40, { created_at: at(DECEMBER, 20) });
  // Falls on the last day of the period, which still belongs to it.
  await pay('november', 50, at(NOVEMBER, 30));
  // The first moment of December, where November's exclusive end lies, so it must count in
  // December alone.
  await order('december', 60, { created_at: new Date(2025, DECEMBER, 1).toISOString() });
  // The result is undefined where no work is listed: before October, or for `rana`, as all three
  // orders are for `crown`.
  expect((await balance(payments(filters))).USD).toEqual(paidAt);
  expect((await balance(payments(filters), 'work')).USD).toEqual(work);
});
