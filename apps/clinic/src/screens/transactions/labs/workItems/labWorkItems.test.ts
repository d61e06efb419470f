/*
 * Runs the list and the overpayment summary against a real test database that is filled once and
 * then only read, so the tests don't depend on their order. Each row of the fixture stands for one
 * rule: ties in the creation time, completed work, an archived patient, a second currency, a
 * missing treatment, another lab. The expected ids and sums follow from these rows, so changing
 * one usually affects several tests.
 */
import type { TableName } from '@quorvelane/domain/tables';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { configureFts } from '#/library/data/search/configureFts';
import type { LabWorkItemsFilters } from '#/records/labs/labAccount/labWorkItemsFilters';
import { openTestDatabase } from '#test/openTestDatabase';
import { createBuildLabOverpaidSummaryQuery } from './createBuildLabOverpaidSummaryQuery';
import { createBuildLabWorkItemsQuery } from './createBuildLabWorkItemsQuery';

/**
 * Assigned in beforeAll, so it can be read only inside hooks and tests, not while the file is
 * being loaded.
 */
let database: Awaited<ReturnType<typeof openTestDatabase>>;
beforeAll(async () => {
  database = await openTestDatabase();
  await configureFts(database);
  const { db } = database;
  // The cast lets one helper fill every table, at the cost of type checks on column names and
  // values.
  const add = (table: TableName, rows: readonly object[]) =>
    db
      .insertInto(table)
      .values(rows as never)
      .execute();
  await add('patient_profiles', [
    { id: 'ahmad', organization_id: 'clinic', first_name: 'أحمد', last_name: 'الخطيب' },
    { id: 'rana', organization_id: 'clinic', first_name: 'رنا', last_name: 'حداد', archived_at: '2026-03-01' },
  ]);
  await add('treatment_types', [{ id: 'implant', name: 'زرعة' }]);
  await add('treatments', [
    { id: 'for ahmad', patient_profile_id: 'ahmad', treatment_type_id: 'implant' },
    { id: 'for rana', patient_profile_id: 'rana' },
  ]);
  const work = { lab_id: 'noor', treatment_id: 'for ahmad', amount: 100, currency: 'USD', name: 'تاج' };
  // "a" and "b" share a creation time, so only their ids order them. "a" is Rana's work but names
  // Ahmad in its note, which separates a match in the text from a match of the patient. The last
  // two must never be listed: one has no treatment row, the other belongs to a different lab.
  await add('lab_work_items', [
    { ...work, id: 'newest', status: 'completed', created_at: '2026-03-09' },
    { ...work, id: 'b', status: 'sent_to_lab', created_at: '2026-03-05', notes: 'لون A2' },
    {
      ...work,
      id: 'a',
      status: 'under_work_by_lab',
      created_at: '2026-03-05',
      treatment_id: 'for rana',
      notes: 'بعد أحمد الخطيب',
    },
    { ...work, id: 'oldest', status: 'to_be_sent_to_lab', created_at: '2026-03-01', name: 'جسر', currency: 'EUR' },
    { ...work, id: 'of a deleted treatment', treatment_id: 'gone' },
    { ...work, id: 'of another lab', lab_id: 'sham' },
  ]);
  const payment = { kind: 'paid_by_organization_as_expense', currency: 'USD', paid_at: '2026-03-10' };
  // Each piece costs 100. "b" gets 60 + 60 = 120, which is 20 too much; "newest" is overpaid by 5
  // USD and "oldest" by 0.5 EUR, while "a" still lacks 66.67.
  await add('transactions', [
    { ...payment, id: '1', lab_work_item_id: 'b', amount: 60 },
    { ...payment, id: '2', lab_work_item_id: 'b', amount: 60 },
    { ...payment, id: '3', lab_work_item_id: 'newest', amount: 105 },
    { ...payment, id: '4', lab_work_item_id: 'oldest', amount: 100.5, currency: 'EUR' },
    { ...payment, id: '5', lab_work_item_id: 'a', amount: 33.33 },
  ]);
});
afterAll(() => database.powersync.close());

const list = (options: { filters?: LabWorkItemsFilters; searchText?: string } = {}) =>
  createBuildLabWorkItemsQuery({ labId: 'noor', organizationId: 'clinic', ...options })(database.db);

// "newest" has the latest date yet comes last, because it is completed.
it('lists unfinished work first, the latest above, each with what is left to pay', async () => {
  const rows = await list().execute();
  expect(rows.map(({ id, paid, remaining }) => [id, paid, remaining])).toEqual([
    ['a', 33.33, 66.67],
    ['b', 120, -20],
    ['oldest', 100.5, -0.5],
    ['newest', 105, -5],
  ]);
  expect(rows[0]).toMatchObject({ patient_first_name: 'رنا', patient_archived_at: '2026-03-01' });
  expect(rows[1]).toMatchObject({ treatment_type_name: 'زرعة' });
});

it('continues after its first page', async () => {
  expect((await list().limit(2).offset(2).execute()).map(({ id }) => id)).toEqual(['oldest', 'newest']);
});

// The first text is only part of a name, so the usual order stays; the full name moves "a" to the
// end. "زرعه جسر" takes one word from the service and the other from the work's name. In the last
// case "تاج" alone would match, but every word has to be found.
it.each([
  ['احمد الخط', ['a', 'b', 'oldest', 'newest']],
  // His own first.
  ['احمد الخطيب', ['b', 'oldest', 'newest', 'a']],
  ['a2', ['b']],
  ['زرعه جسر', ['oldest']],
  ['حداد', ['a']],
  ['  ', ['a', 'b', 'oldest', 'newest']],
  ['تاج غيره', []],
])('finds “%s”', async (searchText, ids) =>
  expect((await list({ searchText }).execute()).map(({ id }) => id)).toEqual(ids),
);

// The summary replaces the payment filter with its own, so "unpaid" still gives the overpaid sums:
// 20 + 5 = 25 USD. Other filters stay in force, and with nothing overpaid there is no row at all
// rather than a zero.
it.each<[LabWorkItemsFilters, object[]]>([
  [
    { paymentStatuses: ['unpaid'] },
    [
      { currency: 'EUR', count: 1, overpaid: 0.5 },
      { currency: 'USD', count: 2, overpaid: 25 },
    ],
  ],
  [{ statuses: ['completed'] }, [{ currency: 'USD', count: 1, overpaid: 5 }]],
  [{ patientIds: ['rana'] }, []],
])('adds up overpayments among %j', async (filters, sums) =>
  expect(await createBuildLabOverpaidSummaryQuery('noor', filters)(database.db).execute()).toEqual(sums),
);
