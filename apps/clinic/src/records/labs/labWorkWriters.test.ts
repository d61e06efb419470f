/*
 * The tests run the functions that add, edit, move and delete lab work, and those that count and
 * sum its payments, and then read the tables back. Each test gets a fresh database and a clock
 * fixed at 2026-03-01, so stored times can be compared exactly. Rows are inserted directly where a
 * test needs a starting state, and the function under test makes the change.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { deleteLabWorkItem } from './deleteLabWorkItem';
import { countLabWorkItemTransactions, sumLabWorkItemPayments } from './labWorkPayments';
import type { LabWorkStatus } from './labWorkStatus';
import { LAB_WORK_GONE_ERROR, submitLabWorkItem } from './submitLabWorkItem';
import { submitLabWorkItemStatus } from './submitLabWorkItemStatus';

let database: Awaited<ReturnType<typeof openTestDatabase>>;
beforeEach(async () => {
  // Only `Date` is faked. Real timers keep running, so asynchronous database work that waits on
  // them can't hang.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-03-01T08:00:00Z') });
  database = await openTestDatabase();
});
afterEach(async () => {
  vi.useRealTimers();
  await database.powersync.close();
});

/**
 * Reads a row without a filter or an order, so it suits tests that leave a single item. It throws
 * if the table is empty.
 */
const item = () => database.db.selectFrom('lab_work_items').selectAll().executeTakeFirstOrThrow();
/**
 * Adds an item by default; a `labWorkItemId` among the options makes it an edit. `defaultCurrency`
 * is SYP while the stored items below use USD, so a result shows which of the two was taken.
 */
const submit = (options: Partial<Parameters<typeof submitLabWorkItem>[1]>) =>
  submitLabWorkItem(database.db, { treatmentId: 't1', defaultCurrency: 'SYP', values: {}, ...options });

it('adds lab work with trimmed texts and default values', async () => {
  const { labWorkItemId } = await submit({ values: { name: ' تاج ', notes: '  ', lab_id: 'noor' } });
  expect(await item()).toMatchObject({
    id: labWorkItemId,
    treatment_id: 't1',
    name: 'تاج',
    notes: null,
    lab_id: 'noor',
    amount: 0,
    currency: 'SYP',
    status: 'to_be_sent_to_lab',
    sent_to_lab_at: null,
    created_at: '2026-03-01T08:00:00.000Z',
  });
});

// Besides the rejection, the table must stay empty: the name is required before anything is
// stored.
it('adds no lab work without a name', async () => {
  await expect(submit({ values: { lab_id: 'noor' } })).rejects.toThrow();
  expect(await database.db.selectFrom('lab_work_items').selectAll().execute()).toEqual([]);
});

// The first order shows that `adoptToothPricing` turns the service's null unit into `tooth`. The
// second shows that this step is secondary: its failure must not reject the call, or the user
// would take stored work for lost and enter it again.
it('keeps new lab work even if changing its service’s pricing fails', async () => {
  await database.insert('lab_services', { id: 'crown', unit: null });
  const order = { values: { name: 'تاج', lab_service_id: 'crown' }, adoptToothPricing: true };
  await submit(order);
  expect(await database.db.selectFrom('lab_services').select('unit').execute()).toEqual([{ unit: 'tooth' }]);

  // Makes each `updateTable` call on this object throw, while inserts still work. So the item can
  // be stored and only the change to the service fails.
  const update = vi.spyOn(database.db, 'updateTable').mockImplementation(() => {
    throw new Error('locked');
  });
  await expect(submit(order)).resolves.toMatchObject({ labWorkItemId: expect.any(String) });
  update.mockRestore();
});

/**
 * The starting row for the edit, status and deletion tests. Expected rows are built from it as
 * well, so columns that a test doesn't mention are checked for being unchanged.
 */
const STORED = { id: 'i1', treatment_id: 't1', name: 'تاج', notes: 'A2', lab_id: 'noor', amount: 90, currency: 'USD' };

// Each case holds its title, the options of the edit and the columns expected to differ
// afterwards. A blank text becomes null. An emptied cost becomes 0 in the default currency SYP,
// not in the stored USD. With `keepCost` the given amount of 1 EUR is ignored, and 90 USD stays.
it.each([
  ['only what is given', { values: { notes: '' } }, { notes: null }],
  ['the cost as a pair', { values: { amount: 70, currency: 'EUR' } }, { amount: 70, currency: 'EUR' }],
  [
    'everything but the cost with `keepCost`',
    { values: { name: 'جسر', amount: 1, currency: 'EUR' }, keepCost: true },
    { name: 'جسر' },
  ],
  ['a currency with an emptied cost', { values: { amount: null, currency: null } }, { amount: 0, currency: 'SYP' }],
] as const)('changes %s', async (_what, options, changed) => {
  // The item starts as completed, so an edit that reset the status or its time as for new work
  // would be noticed.
  await database.insert('lab_work_items', { ...STORED, status: 'completed', completed_at: '2026-01-01' });
  await submit({ ...options, labWorkItemId: 'i1' });
  expect(await item()).toMatchObject({ ...STORED, status: 'completed', completed_at: '2026-01-01', ...changed });
});

// No item was inserted, so the edit finds no row. It must throw instead of passing silently or
// adding the item anew.
it('throws if the lab work was deleted meanwhile', async () => {
  await expect(submit({ values: { name: 'تاج' }, labWorkItemId: 'i1' })).rejects.toThrow(LAB_WORK_GONE_ERROR);
});

it('stores when the work first had each status, and never changes that', async () => {
  await database.insert('lab_work_items', STORED);
  // Step n runs on March n, and the digits are the days expected in the time columns after it.
  // Completing on day 1 leaves `sent_to_lab_at` null, so skipped statuses get no time. Sending on
  // day 2 sets it, and sending again on day 6 keeps day 2. Neither `under_work_by_lab` nor going
  // back to `to_be_sent_to_lab` changes the times checked there.
  const steps: [LabWorkStatus, object][] = [
    ['completed', { sent_to_lab_at: null, completed_at: '1' }],
    ['sent_to_lab', { sent_to_lab_at: '2', completed_at: '1' }],
    ['received_by_lab', { received_by_lab_at: '3' }],
    ['under_work_by_lab', { received_by_lab_at: '3' }],
    ['to_be_sent_to_lab', { sent_to_lab_at: '2' }],
    ['sent_to_lab', { sent_to_lab_at: '2', received_by_lab_at: '3', completed_at: '1' }],
  ];
  for (const [index, [status, times]] of steps.entries()) {
    vi.setSystemTime(new Date(`2026-03-0${index + 1}T08:00:00Z`));
    await submitLabWorkItemStatus(database.db, { labWorkItemId: 'i1', status });
    // Turns a day into the full stored time, such as '2' into 2026-03-02T08:00:00.000Z; `day &&`
    // lets null through as null.
    const days = Object.entries(times).map(([name, day]) => [name, day && `2026-03-0${day}T08:00:00.000Z`]);
    expect(await item()).toMatchObject({
      status,
      updated_at: `2026-03-0${index + 1}T08:00:00.000Z`,
      ...Object.fromEntries(days),
    });
  }
});

it('counts all transactions for the work, and sums what the lab was paid as its account does', async () => {
  const paid = {
    lab_work_item_id: 'i1',
    currency: 'USD',
    kind: 'paid_by_organization_as_expense',
    paid_at: '2026-01-05',
  };
  // Six of the seven rows belong to `i1`, so the count is 6. The sum leaves out the unpaid row and
  // the one of another kind, though both are counted.
  await database.insert(
    'transactions',
    { ...paid, id: '1', amount: 60 },
    { ...paid, id: '2', amount: 50 },
    { ...paid, id: 'due', amount: 5, paid_at: null },
    { ...paid, id: 'foreign', amount: 30, currency: 'EUR' },
    { ...paid, id: 'pounds', amount: 40, currency: 'SYP_adjusted2026' },
    { ...paid, id: 'other kind', amount: 7, kind: 'paid_by_patient_to_organization' },
    { ...paid, id: 'other work', amount: 7, lab_work_item_id: 'i2' },
  );
  // Gives the EUR payment an amount in USD. The sum in USD is then 60 + 50 + 33.5 = 143.5.
  const converted = { transaction_id: 'foreign', currency: 'USD', amount: 33.5 };
  await database.insert('transaction_other_currency_amounts', { ...converted, id: 'c' });
  const { db } = database;
  expect(await countLabWorkItemTransactions(db, 'i1')).toBe(6);
  expect(await sumLabWorkItemPayments(db, 'i1', 'USD')).toBe(143.5);
  // The 40 in `SYP_adjusted2026` count as 4000 in SYP, a hundredfold. The other payments have no
  // amount in SYP and add nothing.
  expect(await sumLabWorkItemPayments(db, 'i1', 'SYP')).toBe(4000);
  expect(await countLabWorkItemTransactions(db, 'none')).toBe(0);
  expect(await sumLabWorkItemPayments(db, 'none', 'USD')).toBe(0);
});

it('deletes the work with its amounts in other currencies', async () => {
  // The second item and its amount show that the deletion is limited to the given id.
  await database.insert('lab_work_items', STORED, { ...STORED, id: 'i2' });
  await database.insert(
    'lab_work_item_other_currency_amounts',
    { id: 'a', lab_work_item_id: 'i1', currency: 'EUR', amount: 80 },
    { id: 'b', lab_work_item_id: 'i2', currency: 'EUR', amount: 80 },
  );
  await deleteLabWorkItem(database.db, 'i1');
  expect(await item()).toMatchObject({ id: 'i2' });
  expect(await database.db.selectFrom('lab_work_item_other_currency_amounts').select('id').execute()).toEqual([
    { id: 'b' },
  ]);
});
