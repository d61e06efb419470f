/*
 * Checks the sums paid to a lab and the filters of its work against a real test database. The rows
 * are inserted once and the tests only read them, so they can run in any order. Any row added for
 * the lab `noor` changes the expected lists and the count of nine in the last test.
 */
import type { TableName } from '@quorvelane/domain/tables';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { labPaidPerItem } from '#/records/money/labPaidPerItem';
import { openTestDatabase } from '#test/openTestDatabase';
import { labWorkItems } from './labWorkItems';
import type { LabWorkItemsFilters } from './labWorkItemsFilters';

let database: Awaited<ReturnType<typeof openTestDatabase>>;
beforeAll(async () => {
  database = await openTestDatabase();
  const { db } = database;
  // The cast to `never` switches off type checking of the rows, as `table` may be any table here.
  // A misspelt column shows up only when the tests run.
  const add = (table: TableName, rows: readonly object[]) =>
    db
      .insertInto(table)
      .values(rows as never)
      .execute();
  // Needed by all items below: `labWorkItems` joins `treatments` with an inner join and would drop
  // work without one.
  await add('treatments', [
    { id: 'crown', patient_profile_id: 'rana', assigned_organization_member_id: 'samer' },
    { id: 'bridge', patient_profile_id: 'omar', assigned_organization_member_id: 'salma' },
  ]);
  // The items with a number as id cost 100 dollars each, of which that number was paid.
  const work = { lab_id: 'noor', treatment_id: 'crown', amount: 100, currency: 'USD', created_at: '2026-03-05T10:00Z' };
  // Each amount is both the item's id and its payment, so 60 means 60 of 100 dollars paid. Amounts
  // half a cent off a round sum test the tolerance: 0.005 still counts as unpaid and 100.005 as
  // fully paid.
  const paid = [0, 0.005, 60, 99.995, 100, 100.005, 120];
  await add('lab_work_items', [
    ...paid.map((amount) => ({ ...work, id: String(amount), name: 'تاج', status: 'completed' })),
    { ...work, id: 'free', amount: 0, name: 'جسر', status: 'sent_to_lab' },
    { ...work, id: 'euros', currency: 'EUR', treatment_id: 'bridge', created_at: '2026-03-08T10:00Z' },
    { ...work, id: 'elsewhere', lab_id: 'sham' },
  ]);
  const payment = { kind: 'paid_by_organization_as_expense', currency: 'USD', paid_at: '2026-03-09T10:00Z' };
  // `due` has no payment date and `unconverted` has no amount in euros, so neither adds to its
  // item's sum.
  await add('transactions', [
    ...paid.map((amount) => ({ ...payment, id: `for ${amount}`, lab_work_item_id: String(amount), amount })),
    { ...payment, id: 'due', lab_work_item_id: '0', amount: 100, paid_at: null },
    { ...payment, id: 'converted', lab_work_item_id: 'euros', amount: 50 },
    { ...payment, id: 'unconverted', lab_work_item_id: 'euros', amount: 70 },
    { ...payment, id: 'there', lab_work_item_id: 'elsewhere', amount: 10 },
  ]);
  const inEuros = { transaction_id: 'converted', currency: 'EUR' };
  // Two euro amounts for one payment: the one updated last counts, so `euros` has 45 paid, not 30
  // or 75.
  await add('transaction_other_currency_amounts', [
    { ...inEuros, id: 'first', amount: 30, updated_at: '2026-03-09' },
    { ...inEuros, id: 'corrected', amount: 45, updated_at: '2026-03-10' },
  ]);
});
afterAll(() => database.powersync.close());

it('sums what a lab was paid for each item, in the currency of its cost', async () => {
  const rows = await labWorkItems(database.db, 'noor')
    .select(['lab_work_items.id', labPaidPerItem().as('paid')])
    .execute();
  expect(Object.fromEntries(rows.map((row) => [row.id, row.paid]))).toEqual({
    0: 0,
    0.005: 0.005,
    60: 60,
    99.995: 99.995,
    100: 100,
    100.005: 100.005,
    120: 120,
    free: 0,
    euros: 45,
  });
});

const found = async (filters: LabWorkItemsFilters) => {
  const rows = await labWorkItems(database.db, 'noor', filters).select('lab_work_items.id').execute();
  // The query sets no order. Ids are sorted as text, so expected lists must be too: '100.005'
  // comes before 'free'.
  return rows.map(({ id }) => id).sort();
};
/**
 * Months count from 0, so 2 is March, the month in which the items were created.
 */
const day = (date: number) => new Date(2026, 2, date);

it.each<[LabWorkItemsFilters, string[]]>([
  [{ paymentStatuses: ['unpaid'] }, ['0', '0.005']],
  [{ paymentStatuses: ['partially-paid'] }, ['60', 'euros']],
  [{ paymentStatuses: ['fully-paid'] }, ['100', '100.005', 'free']],
  [{ paymentStatuses: ['overpaid'] }, ['120']],
  [{ paymentStatuses: ['overpaid', 'unpaid'] }, ['0', '0.005', '120']],
  [{ patientIds: ['omar'] }, ['euros']],
  [{ doctorIds: ['salma', null] }, ['euros']],
  [{ services: ['جسر'] }, ['free']],
  [{ statuses: ['sent_to_lab'] }, ['free']],
  [{ currency: 'EUR' }, ['euros']],
  [{ dates: { from: day(8), to: day(8) } }, ['euros']],
  [{ dates: { from: null, to: day(7) }, services: ['جسر'] }, ['free']],
])('filters a lab’s work by %o', async (filters, ids) => expect(await found(filters)).toEqual(ids));

// Lists holding only null or an empty text act like missing filters, so all nine items of `noor`
// remain.
it.each<LabWorkItemsFilters>([{}, { doctorIds: [null], statuses: [], services: [''] }])(
  'filters nothing by %o',
  async (filters) => expect(await found(filters)).toHaveLength(9),
);
