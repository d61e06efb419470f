/*
 * Runs the query for a member's payouts against a real test database and feeds its rows through
 * the export. The set-up gives Samer two payouts without a group and two parts of a grouped one,
 * next to rows that must stay out. The first cases compare the ids in order, the second ones the
 * exported cells and the summary of filters. The rows are inserted once and shared, so no case may
 * change them.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { dbHelpers } from '#/library/data/dbHelpers';
import { configureFts } from '#/library/data/search/configureFts';
import { buildExportPayload } from '#/library/export/buildExportPayload';
import { readUrlValues } from '#/library/lists/urlState/urlValues';
import { decodeAccountPayment } from '#/screens/transactions/accounts/payments/createBuildAccountPaymentsQuery';
import { openTestDatabase } from '#test/openTestDatabase';
import { type MemberTransactionsFilters, memberPageParsers } from '../memberPage';
import { createBuildMemberTransactionsQuery } from './memberPayouts';
import { memberTransactionsExportConfig } from './memberTransactionsExport';

let database: Awaited<ReturnType<typeof openTestDatabase>>;
/**
 * Months count from zero, so `at(3)` is noon on 3 March 2024, local time.
 */
const at = (day: number) => new Date(2024, 2, day, 12).toISOString();

beforeAll(async () => {
  database = await openTestDatabase();
  const { insert } = database;
  await configureFts(database);
  // The file number equals the amount paid to Rana below, so that a search for 1077 could match in
  // two ways.
  await insert('patient_profiles', { id: 'layan', organization_id: 'clinic', org_local_id: '1077' });
  await insert('treatments', {
    id: 'crown',
    patient_profile_id: 'layan',
    treatment_type_id: 'type',
    assigned_organization_member_id: 'samer',
    assigned_organization_member_profit_share: 0.4,
    amount: 500,
  });
  await insert('payment_groups', { id: 'month', kind: 'member_payout', notes: 'حصة آذار' });
  // All payouts share this time, which leaves the order to the ids alone.
  const payout = {
    organization_id: 'clinic',
    kind: 'paid_by_organization_to_organization_member',
    payee_organization_association_id: 'samer',
    paid_at: at(3),
    amount: 20,
    currency: 'USD',
  };
  // The parts of "month" that go to Samer add up to 20 + 20 = 40, the sum searched for below,
  // although each row holds 20 and Rana's 1077 sits in the same group. The last row has another
  // kind and no payee of its own to tell it apart.
  await insert(
    'transactions',
    { ...payout, id: 'advance-1' },
    { ...payout, id: 'advance-2' },
    { ...payout, id: 'month-1', payment_group_id: 'month', treatment_id: 'crown' },
    { ...payout, id: 'month-2', payment_group_id: 'month', treatment_id: 'crown' },
    { ...payout, id: 'to-rana', payee_organization_association_id: 'rana', amount: 1077, payment_group_id: 'month' },
    { ...payout, id: 'expense', kind: 'paid_by_organization_as_expense', treatment_id: 'crown' },
  );
});
afterAll(() => database.powersync.close());

// Each case gives the filters, the search text and the expected ids. The note is stored with
// "آذار" and searched as "اذار", so the spelling of the alef must not matter.
it.each<[string, Partial<MemberTransactionsFilters>, string, string]>([
  ['all of them, with the larger id first among those of the same time', {}, '', 'advance-2 advance-1 month-2 month-1'],
  ['those for a patient', { patientIds: ['layan'] }, '', 'month-2 month-1'],
  ['those for a service', { treatmentTypeIds: ['type'] }, '', 'month-2 month-1'],
  ['those whose payment has the word in its note', {}, 'اذار', 'month-2 month-1'],
  ['those whose payment shows this sum', {}, '40', 'month-2 month-1'],
  ['those for the patient with this file number, whatever others were paid', {}, '1077', 'month-2 month-1'],
])('lists a member’s payouts: %s', async (_case, filters, searchText, expected) => {
  const build = createBuildMemberTransactionsQuery({ organizationId: 'clinic', memberId: 'samer', filters });
  const rows = await build(database.db, 'sqlite3', dbHelpers, searchText).execute();
  expect(rows.map(({ id }) => id).join(' ')).toBe(expected);
});

// The payout itself is exported in both cases; only the treatment's price and share turn to null.
it.each([
  [true, 500, 0.4],
  [false, null, null],
])('exports a treatment’s price only for members who may know it: %s', async (readsPrice, price, share) => {
  // The filter by patient leaves out the two advances, which have no treatment, so two rows are
  // exported.
  const build = createBuildMemberTransactionsQuery({
    organizationId: 'clinic',
    memberId: 'samer',
    filters: { patientIds: ['layan'] },
  });
  // These filters don't narrow the rows here: they only feed the summary checked at the end.
  const state = readUrlValues(memberPageParsers, { xFrom: '2024-03-01', xCur: 'USD' });
  const { columns, rows, filterSummary } = await buildExportPayload({
    config: memberTransactionsExportConfig({ locale: 'ar-SY-u-nu-latn', readsPrice: () => readsPrice }),
    rows: (await build(database.db, 'sqlite3', dbHelpers).execute()).map(decodeAccountPayment),
    filters: { ...state, search: 'تاج' },
    db: database.db,
    organizationId: 'clinic',
    organizationName: '',
    locale: 'ar-SY-u-nu-latn',
  });
  // A header that isn't found gives undefined for each row, which doesn't equal null, so a lost
  // column can't pass for a hidden price.
  const cellsOf = (header: string) =>
    rows.map((row) => row[columns.findIndex((column) => column.header === header)]?.raw);
  expect(cellsOf('المبلغ')).toEqual([20, 20]);
  expect(cellsOf('مبلغ المعالجة')).toEqual([price, price]);
  expect(cellsOf('نسبة الأرباح')).toEqual([share, share]);
  expect(filterSummary).toEqual(['تاريخ الدفع: من 1 آذار 2024', 'العملة: دولار أمريكي', 'البحث: «تاج»']);
});
