/*
 * Checks the query behind the due payments panel against a real test database, and the wording of
 * time that the panel relies on. The cases build up from which rows are listed and in which order,
 * through promises settled by other payments, to the exact amount still asked. Each test gets a
 * fresh database, so ids can be reused between them.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { Temporal } from '#/utils/plainDates';
import { timeUntil } from '#/utils/timeUntil';
import { openTestDatabase } from '#test/openTestDatabase';
import { createBuildDuePaymentsQuery } from './createBuildDuePaymentsQuery';

let clinic: Awaited<ReturnType<typeof openTestDatabase>>;
beforeEach(async () => {
  clinic = await openTestDatabase();
});
afterEach(() => clinic.powersync.close());

/**
 * Pads the day to two digits, so day(9) gives 2027-03-09. Date strings of equal length sort as
 * text in the order of time, which the query's sorting depends on.
 */
const day = (date: number) => `2027-03-${String(date).padStart(2, '0')}T09:00:00.000Z`;

it('lists what patients owe the clinic: first payments without a due date, then the longest overdue', async () => {
  // The defaults describe a payment that is listed. Each row below changes only what its case is
  // about, so a row that is missing from the result points to one condition.
  const charge = (id: string, values: object = {}) => ({
    id,
    organization_id: 'here',
    kind: 'paid_by_patient_to_organization',
    amount: 50,
    currency: 'USD',
    treatment_id: 'crown',
    due_at: day(9),
    created_at: day(1),
    ...values,
  });
  await clinic.insert('patient_profiles', { id: 'samer', first_name: 'سامر', organization_id: 'here' });
  await clinic.insert('treatment_types', { id: 'crowns', name: 'Crown' });
  // The clinic's own name for the service must win over the general name 'Crown'.
  await clinic.insert('treatment_type_organization_customizations', {
    id: 'ours',
    treatment_type_id: 'crowns',
    organization_id: 'here',
    name: 'تاج',
  });
  await clinic.insert('treatments', { id: 'crown', treatment_type_id: 'crowns', patient_profile_id: 'samer' });
  await clinic.insert(
    'transactions',
    charge('older'),
    charge('newer', { created_at: day(2) }),
    charge('overdue', { due_at: day(3) }),
    charge('undated', { due_at: null, treatment_id: null }),
    charge('paid', { paid_at: day(4) }),
    charge('nothing', { amount: 0 }),
    charge('credit', { kind: 'paid_by_patient_as_credit' }),
    charge('elsewhere', { organization_id: 'elsewhere' }),
  );
  const rows = await createBuildDuePaymentsQuery('here')(clinic.db).execute();
  // Nulls sort first in SQLite, so 'undated' leads. 'overdue' is due on the 3rd, and the other two
  // share the 9th, where the later creation date comes first. The last four charges each fail one
  // condition: already paid, no amount, another kind, another clinic.
  expect(rows.map(({ id }) => id).join(' ')).toBe('undated overdue newer older');
  // This charge has no treatment, so the left joins find nothing, yet the row must stay.
  expect(rows[0]).toMatchObject({ first_name: null, treatment_type_name: null, amount: 50 });
  expect(rows[1]).toMatchObject({ first_name: 'سامر', treatment_type_name: 'تاج', treatment_type_id: 'crowns' });
});

it('no longer lists a promise once the treatment was paid off otherwise', async () => {
  const shared = { organization_id: 'here', currency: 'USD' };
  const kind = 'paid_by_patient_to_organization';
  const promise = { ...shared, kind, amount: 60, due_at: day(9) };
  const paid = { ...shared, kind, paid_at: day(2) };
  // The price decides how much can still be owed. A price of 0 leaves nothing to ask for, while a
  // null price gives no total against which payments could settle the promise.
  await clinic.insert(
    'treatments',
    ...[
      { id: 'paid', amount: 99.9 },
      { id: 'partly', amount: 100 },
      { id: 'in pounds', amount: 100 },
      { id: 'given away', amount: 0 },
      { id: 'without a price', amount: null },
    ].map((treatment) => ({ ...treatment, currency: 'USD' })),
  );
  // 'paid' is covered by 33.3 and 66.6, one of them applied credit, which must count too. 'partly'
  // still lacks 0.1 of its 100. 'gone' points to a treatment that does not exist, and its promise
  // remains listed.
  await clinic.insert(
    'transactions',
    ...['paid', 'partly', 'in pounds', 'given away', 'without a price', 'gone'].map((treatment_id) => ({
      ...promise,
      id: treatment_id,
      treatment_id,
    })),
    { ...paid, id: 'a', treatment_id: 'paid', amount: 33.3 },
    { ...paid, id: 'b', treatment_id: 'paid', amount: 66.6, kind: 'patient_credit_applied_to_treatment' },
    { ...paid, id: 'c', treatment_id: 'partly', amount: 99.9 },
    { ...paid, id: 'd', treatment_id: 'in pounds', amount: 1_300_000, currency: 'SYP' },
    { ...paid, id: 'e', treatment_id: 'without a price', amount: 60 },
  );
  // Sorted by id, since this test is about which promises are listed and not about their order.
  const listed = async () =>
    (await createBuildDuePaymentsQuery('here')(clinic.db).execute()).map(({ id }) => id).sort();
  expect(await listed()).toEqual(['gone', 'in pounds', 'partly', 'without a price']);
  // Gives the payment in pounds a value of 100 in the treatment's currency. Only with this row can
  // it settle the price in dollars.
  const inDollars = { id: 'x', transaction_id: 'd', currency: 'USD', amount: 100 };
  await clinic.insert('transaction_other_currency_amounts', inDollars);
  expect(await listed()).toEqual(['gone', 'partly', 'without a price']);
  // The payment is taken back: now it is owed again.
  await clinic.db.deleteFrom('transactions').where('id', '=', 'a').execute();
  // Without the 33.3, only 66.6 of 99.9 is paid.
  expect(await listed()).toContain('paid');
});

// The treatment costs 100 in each case. After 8 paid, 92 of the promised 100 is left. After 40
// paid, 60 is left, which exceeds the promise, so all 50 is asked. After 50 paid, the rest of 50
// is given to the latest promises first: 40 to the third, 10 to the second and none to the first.
it.each<[string, paid: number, promised: number[], asked: number[]]>([
  ['the rest of a promise of which a part was paid', 8, [100], [92]],
  ['all that was promised, where something else was paid before', 40, [50], [50]],
  ['only the later instalments, once the first are paid', 50, [30, 30, 40], [10, 40]],
])('asks for %s', async (_what, paid, promised, asked) => {
  const money = { organization_id: 'here', kind: 'paid_by_patient_to_organization', currency: 'USD' };
  await clinic.insert('treatments', { id: 'crown', amount: 100, currency: 'USD' });
  // The ids count down from 'promise 9' while the due dates go up, so the result is right only if
  // instalments are ordered by due date and not by id.
  await clinic.insert(
    'transactions',
    { ...money, id: 'paid', treatment_id: 'crown', amount: paid, paid_at: day(2) },
    ...promised.map((amount, index) => ({
      ...money,
      id: `promise ${9 - index}`,
      treatment_id: 'crown',
      amount,
      due_at: day(10 + index),
    })),
  );
  const due = await createBuildDuePaymentsQuery('here')(clinic.db).execute();
  expect(due.map(({ amount }) => amount)).toEqual(asked);
});

// The second date is today. The same day gives null, not a value of 0, and past dates give
// negative values. Only whole units count: 15 days ahead are 2 weeks.
it.each([
  ['2027-03-10', null],
  ['2027-03-11', { unit: 'day', value: 1 }],
  ['2027-03-04', { unit: 'day', value: -6 }],
  ['2027-03-25', { unit: 'week', value: 2 }],
  ['2027-02-10', { unit: 'month', value: -1 }],
  ['2025-03-01', { unit: 'year', value: -2 }],
])('says how far %s is away in its largest unit', (date, expected) => {
  expect(timeUntil(Temporal.PlainDate.from(date), Temporal.PlainDate.from('2027-03-10'))).toEqual(expected);
});
