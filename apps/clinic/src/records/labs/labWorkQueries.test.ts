/*
 * The tests run the two lab work list queries against a real test database and compare the rows
 * with what the inserted items and payments should yield. One database is filled once in
 * `beforeAll` and shared, which works because the tests only read from it. The `item` and `pay`
 * helpers give each row a cost or payment in USD unless the last argument overrides it.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { dbHelpers } from '#/library/data/dbHelpers';
import { openTestDatabase } from '#test/openTestDatabase';
import { createBuildPatientLabWorkQuery, createBuildTreatmentLabWorkQuery } from './labWorkQueries';

let database: Awaited<ReturnType<typeof openTestDatabase>>;
beforeAll(async () => {
  database = await openTestDatabase();
  const { db } = database;
  const item = (id: string, treatment_id: string, day: number, more = {}) =>
    db
      .insertInto('lab_work_items')
      .values({ id, treatment_id, amount: 100, currency: 'USD', created_at: `2026-01-0${day}`, ...more })
      .execute();
  const pay = (id: string, lab_work_item_id: string, amount: number, more = {}) =>
    db
      .insertInto('transactions')
      .values({
        id,
        lab_work_item_id,
        amount,
        currency: 'USD',
        kind: 'paid_by_organization_as_expense',
        paid_at: '2026-01-05',
        ...more,
      })
      .execute();

  await db
    .insertInto('treatments')
    .values([
      { id: 'crown', patient_profile_id: 'rana', assigned_organization_member_id: 'doctor' },
      { id: 'bridge', patient_profile_id: 'rana' },
      { id: 'other', patient_profile_id: 'sami' },
    ] as never)
    .execute();
  await db.insertInto('labs').values({ id: 'lab', name: 'مخبر النور' }).execute();
  await item('second', 'crown', 2, { lab_id: 'lab' });
  // No lab has the id `deleted`, so the item must still be listed, with a null `lab_name`. It is
  // inserted after `second` but dated a day earlier, so the expected order can't come from the
  // order of insertion.
  await item('first', 'crown', 1, { lab_id: 'deleted' });
  await item('third', 'bridge', 3);
  await item('of another', 'other', 1);
  // This item's treatment has no row, so neither list may show it.
  await item('of none', 'deleted', 1);
  // The two payments come to 110 against a cost of 100, so -10 remains: an overpayment shows as a
  // negative amount and is not cut off at 0.
  await pay('1', 'second', 60);
  await pay('2', 'second', 50);
  // Neither payment for `first` lowers its remaining 100: this one has no `paid_at`, and the next
  // is in EUR with no amount in USD stored for it.
  await pay('due', 'first', 60, { paid_at: null });
  await pay('foreign', 'first', 30, { currency: 'EUR' });
  for (const currency of ['EUR', 'SYP', 'TRY'] as const) {
    await db
      .insertInto('lab_work_item_other_currency_amounts')
      .values({ id: currency, lab_work_item_id: 'second', currency, amount: 7 })
      .execute();
  }
});
afterAll(() => database.powersync.close());

it('lists a treatment’s lab work, the oldest first, also if its lab was deleted', async () => {
  const rows = await createBuildTreatmentLabWorkQuery('crown')(database.db, 'sqlite3', dbHelpers).execute();
  expect(
    rows.map((row) => [
      row.id,
      row.lab_name,
      row.cost_amount,
      row.remaining_amount,
      JSON.parse(row.cost_other_currency_amounts).length,
      row.treatment_assigned_member_id,
    ]),
  ).toEqual([
    ['first', null, 100, 100, 0, 'doctor'],
    ['second', 'مخبر النور', 100, -10, 3, 'doctor'],
  ]);
});

it('lists the lab work of all treatments of a patient', async () => {
  const rows = await createBuildPatientLabWorkQuery('rana')(database.db, 'sqlite3', dbHelpers).execute();
  expect(rows.map(({ id }) => id)).toEqual(['first', 'second', 'third']);
});
