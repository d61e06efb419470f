/*
 * Runs the query of a lab's payments, its search, paging, day sums and export against a test
 * database. The rows are inserted once and shared by the tests, so a test that changes one has to
 * put it back. The ids tell the cases apart, and most expectations are simply those ids in the
 * expected order.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { dbHelpers } from '#/library/data/dbHelpers';
import { configureFts } from '#/library/data/search/configureFts';
import { buildExportPayload } from '#/library/export/buildExportPayload';
import { cursorAfter, rowsAfter } from '#/library/lists/paging/PageCursor';
import { updateRows } from '#/library/lists/paging/updateRows';
import { sumsOfDays } from '#/records/ledger/daySums/sumsOfDays';
import { paidLines } from '#/screens/transactions/accounts/payments/accountPaymentsExport';
import { decodeAccountPayment } from '#/screens/transactions/accounts/payments/createBuildAccountPaymentsQuery';
import { openTestDatabase } from '#test/openTestDatabase';
import type { LabTransactionsFilters } from '../labPage';
import { createBuildLabTransactionsQuery, labPayments } from './labPayments';
import { labTransactionsExportConfig } from './labTransactionsExport';

let database: Awaited<ReturnType<typeof openTestDatabase>>;

/** A local time in March 2024. */
const at = (day: number, hour = 0, minute = 0) => new Date(2024, 2, day, hour, minute).toISOString();
const ACCOUNT = { organizationId: 'clinic', labId: 'lab' };

// The lab "lab" has two pieces of work, each for another patient. A third piece has the same name
// as the crown but belongs to another lab, so a filter by name alone would wrongly find it.
beforeAll(async () => {
  database = await openTestDatabase();
  const { insert } = database;
  await configureFts(database);
  await insert(
    'patient_profiles',
    { id: 'layan', organization_id: 'clinic', first_name: 'ليان', last_name: 'الأحمد' },
    { id: 'sami', organization_id: 'clinic', first_name: 'سامي', last_name: 'درويش' },
  );
  await insert('treatment_types', { id: 'type', name: 'ترميم' });
  await insert(
    'treatments',
    { id: 'hers', patient_profile_id: 'layan', treatment_type_id: 'type' },
    { id: 'his', patient_profile_id: 'sami' },
  );
  await insert(
    'lab_work_items',
    { id: 'crown', lab_id: 'lab', name: 'تاج', treatment_id: 'hers' },
    { id: 'bridge', lab_id: 'lab', name: 'جسر', treatment_id: 'his' },
    { id: 'elsewhere', lab_id: 'other', name: 'تاج', treatment_id: 'hers' },
  );
  await insert('payment_groups', { id: 'month', kind: 'lab_payment', notes: 'تسوية آذار' });
  // The usual payment is 10 USD for the crown. The rows below change only what their case is
  // about.
  const paid = {
    organization_id: 'clinic',
    kind: 'paid_by_organization_as_expense',
    currency: 'USD',
    amount: 10,
    lab_work_item_id: 'crown',
    treatment_id: 'hers',
  };
  const forBridge = { ...paid, lab_work_item_id: 'bridge', treatment_id: 'his' };
  // Three payments share the same minute to test the order of ties, and two of these form one
  // group. "due" has no paid_at. "other-lab" and "material" must not turn up anywhere: one pays
  // for another lab's work, the other for no work at all.
  await insert(
    'transactions',
    { ...paid, id: 'due', due_at: at(9) },
    { ...paid, id: 'month-2', paid_at: at(3, 12), payment_group_id: 'month' },
    { ...forBridge, id: 'month-1', paid_at: at(3, 12), payment_group_id: 'month' },
    { ...paid, id: 'same-time', paid_at: at(3, 12), notes: 'نقدًا' },
    { ...forBridge, id: 'pounds', paid_at: at(2, 23, 59), preferred_display_currency: 'SYP' },
    { ...paid, id: 'unknown', paid_at: at(1), preferred_display_currency: 'SYP', currency: 'EUR' },
    { ...paid, id: 'other-lab', paid_at: at(2), lab_work_item_id: 'elsewhere' },
    { ...paid, id: 'material', paid_at: at(2), lab_work_item_id: null },
  );
  // "pounds" was handed over as 130,000 SYP for its 10 USD. For "unknown" the amount in SYP is
  // null, so it has to count in its own currency, EUR.
  await insert(
    'transaction_other_currency_amounts',
    { id: 'a', transaction_id: 'pounds', currency: 'SYP', amount: 130_000, updated_at: at(2) },
    { id: 'b', transaction_id: 'unknown', currency: 'SYP', amount: null, updated_at: at(2) },
  );
});
afterAll(() => database.powersync.close());

const build = (filters?: LabTransactionsFilters, searchText?: string) =>
  createBuildLabTransactionsQuery({ ...ACCOUNT, filters })(database.db, 'sqlite3', dbHelpers, searchText);

/**
 * Latest payment first. "due" comes last because it has no paid_at, although its due_at is later
 * than any payment. Within the group, month-1 precedes month-2 by id, even though it was inserted
 * after it.
 */
const ALL = 'same-time month-1 month-2 pounds unknown due';

// Empty lists filter nothing, and a null among the patients is ignored. The filtered day begins
// and ends with the same midnight, yet finds "pounds" at 23:59. "other-lab" was paid on that day
// too and is still left out.
it.each<[string, LabTransactionsFilters, string]>([
  ['nothing', {}, ALL],
  ['empty lists', { patientIds: [], services: [] }, ALL],
  ['a patient', { patientIds: [null, 'sami'] }, 'month-1 pounds'],
  ['a piece of work', { services: ['جسر'] }, 'month-1 pounds'],
  ['a treatment', { treatmentId: 'hers' }, 'same-time month-2 unknown due'],
  ['a day, to its last minute', { dates: { from: new Date(2024, 2, 2), to: new Date(2024, 2, 2) } }, 'pounds'],
  ['what was handed over in pounds', { currency: 'SYP' }, 'pounds'],
  ['what is shown in euros, since nobody knows how many pounds it was', { currency: 'EUR' }, 'unknown'],
])('lists payments to the lab, filtered by %s', async (_case, filters, expected) => {
  const rows = await build(filters).execute();
  expect(rows.map(({ id }) => id).join(' ')).toBe(expected);
});

// A blank search finds everything. With two words both must match, but they may do so in different
// places: the first word of the fifth case is in the patient's name, the second in the notes of
// the group, which leaves month-1 alone. Letters are matched without their hamza, madda or tanwin.
it.each([
  [' ', ALL],
  ['تاج', 'same-time month-2 unknown due'],
  ['ترميم', 'same-time month-2 unknown due'],
  ['ليان الاحمد', 'same-time month-2 unknown due'],
  ['سامي اذار', 'month-1'],
  ['نقدا', 'same-time'],
])('finds "%s", page by page', async (typed, expected) => {
  const found: string[] = [];
  // Starts at cursor 0 and ends when cursorAfter returns undefined. The cast only satisfies the
  // types, as later cursors are not 0.
  for (let cursor: Parameters<typeof rowsAfter>[1] | undefined = 0; cursor !== undefined; ) {
    const rows = await rowsAfter(build({}, typed), cursor as 0)
      .limit(2)
      .execute();
    found.push(...rows.map(({ id }) => id));
    // The cursor is computed from the same filters and search text as the page, since it continues
    // that very list.
    cursor = cursorAfter(build({}, typed), rows, { limit: 2 });
  }
  expect(found.join(' ')).toBe(expected);
});

it('never splits a payment between two pages, also after a row has changed', async () => {
  const pageOf = (query: ReturnType<typeof build>) => query.limit(2).execute();
  // The limit counts payments, not rows: "same-time" is the first and the group "month" the
  // second, so a limit of 2 brings three rows.
  const items = await pageOf(rowsAfter(build(), 0));
  expect(items.map(({ id }) => id)).toEqual(['same-time', 'month-1', 'month-2']);
  const update = (notes: string) =>
    database.db.updateTable('transactions').set({ notes }).where('id', '=', 'same-time').execute();
  await update('بالحوالة');
  // Only the outdated row should change. The others and the cursor must still fit the list, which
  // the loop below proves by reading on from there.
  const loaded = await updateRows({
    query: build(),
    table: 'transactions',
    loaded: { items, nextCursor: cursorAfter(build(), items, { limit: 2 }), meta: undefined },
    outdated: new Set(['same-time']),
  });
  // Puts the shared row back before anything is asserted, so that a failing expectation can't
  // spoil the tests that follow. The loaded items were read earlier and keep the changed notes.
  await update('نقدًا');
  // The treatment's name comes from a joined table, so this also checks that an updated row is as
  // complete as a listed one.
  expect(loaded.items[0]).toMatchObject({ notes: 'بالحوالة', treatment_type_name: 'ترميم' });
  const listed = loaded.items.map(({ id }) => id);
  // Reads the remaining pages. Together with the first one they must give each payment once and in
  // order.
  for (let { nextCursor } = loaded; nextCursor; ) {
    const next = await pageOf(rowsAfter(build(), nextCursor));
    listed.push(...next.map(({ id }) => id));
    nextCursor = cursorAfter(build(), next, { limit: 2 });
  }
  expect(listed.join(' ')).toBe(ALL);
});

it('adds up the sums of days for this lab alone', async () => {
  // Each day is its name, its start and the start of the next day.
  const days = [1, 2, 3].map((day) => [`${day}`, at(day), at(day + 1)] as const);
  const { conditions } = labPayments({ ...ACCOUNT, filters: { services: ['تاج'] } });
  // Day 1 has only "unknown", whose worth in USD is not known: it adds nothing to the total and
  // counts as a missing conversion. Day 2 has no row, since "pounds" paid for the bridge and
  // "other-lab" went to another lab. On day 3 "same-time" and "month-2" make 2 × 10, negative
  // because the money left the clinic.
  expect(await sumsOfDays(database.db, { conditions, displayCurrency: 'USD', days }).execute()).toEqual([
    { group_date: '1', total: 0, missing_conversions: 1, credit_difference: 0 },
    { group_date: '3', total: -20, missing_conversions: 0, credit_difference: 0 },
  ]);
});

it('exports the amounts that were handed over, what they are worth, and the sum', async () => {
  // The bridge has two payments: month-1 with 10 USD, and "pounds" with 130,000 SYP worth 10 USD.
  // The closing line therefore says 20 USD.
  const rows = (await build({ services: ['جسر'] }).execute()).map(decodeAccountPayment);
  const { columns, rows: written } = await buildExportPayload({
    config: { ...labTransactionsExportConfig('ar'), closingLines: paidLines('USD') },
    rows,
    filters: { xPatients: null, xServices: null, xFrom: null, xTo: null, xCur: null, search: null },
    db: database.db,
    organizationId: 'clinic',
    organizationName: '',
    locale: 'ar',
  });
  const headers = ['المريض', 'المبلغ', 'العملة', 'ما يعادله', 'بعملة'];
  // Cells are looked up by header, so a new or moved column doesn't break the test.
  const places = headers.map((header) => columns.findIndex((column) => column.header === header));
  expect(written.map((row) => places.map((place) => row[place]?.raw))).toEqual([
    ['سامي درويش', 10, 'USD', null, null],
    ['سامي درويش', 130_000, 'SYP', 10, 'USD'],
    ['مجموع المدفوع', 20, 'USD', undefined, undefined],
  ]);
});
