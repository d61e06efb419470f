/*
 * Checks the exported file from the outside: the button is rendered in a test clinic with its own
 * database, the export is run, and the saved CSV is read back. Each test gets a freshly filled
 * clinic, which it may change before it calls `exportWith`. The expected sums all follow from the
 * few transactions inserted at the start.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { getPatientBalanceByCurrency } from '#/records/payments/credit/patientBalance';
import { openTestClinic } from '#test/openTestClinic';
import { exportCsv } from '#test/savedCsv';
import { EMPTY_TRANSACTION_FILTERS, type TransactionFilters } from '../transactionFilters';
import { PatientTransactionsExportButton } from './PatientTransactionsExportButton';

// Saving a file is replaced by the module from which `exportCsv` comes, so that the test can read
// what would have been saved.
vi.mock('#/device/saveFile', () => import('#test/savedCsv'));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  await clinic.insert('patient_profiles', { id: 'rana', organization_id: 'clinic', first_name: 'رنا' });
  await clinic.insert('treatments', { id: 'crown', patient_profile_id: 'rana', currency: 'USD', amount: 500 });
  // Defaults for the rows below. `payment` adds the treatment, while the deposit is built from
  // `money` and so belongs to the patient without a treatment.
  const money = { organization_id: 'clinic', currency: 'USD', paid_at: '2026-05-04T12:00:00.000Z' };
  const payment = { ...money, kind: 'paid_by_patient_to_organization', treatment_id: 'crown' };
  // For the crown of 500, 400 − 30 + 60 = 430 are covered, which leaves 70 of the promised 120
  // owed. Of the deposit of 100, 60 were used, which leaves a credit of 40.
  await clinic.insert(
    'transactions',
    { ...payment, id: 'paid', amount: 400 },
    { ...payment, id: 'given back', amount: -30 },
    { ...payment, id: 'promised', amount: 120, paid_at: null },
    { ...money, id: 'deposit', kind: 'paid_by_patient_as_credit', patient_profile_id: 'rana', amount: 100 },
    {
      ...payment,
      id: 'from credit',
      kind: 'patient_credit_applied_to_treatment',
      patient_profile_id: 'rana',
      amount: 60,
    },
    { ...payment, id: 'to the lab', kind: 'paid_by_organization_as_expense', amount: 90 },
    { ...payment, id: 'to the doctor', kind: 'paid_by_organization_to_organization_member', amount: 150 },
  );
});
afterEach(() => clinic.close());

const exportWith = async (filters: Partial<TransactionFilters> = {}) => {
  const user = await clinic.show(
    <PatientTransactionsExportButton
      patientId="rana"
      filters={{ ...EMPTY_TRANSACTION_FILTERS, patientProfileIds: ['rana'], ...filters }}
      searchText=""
      sort="recentlyPaid"
      displayCurrency="USD"
    />,
  );
  const { head, rows } = await exportCsv(user);
  // The two marks stand for money not yet paid and for money already counted elsewhere. Rows with
  // either one must not be added.
  const isCounted = (kind = '') => !/لم تُدفع|احتُسبت/.test(kind);
  // Transactions have a number in the `#` column. Rows without one are the totals, which `last`
  // returns.
  const listed = rows.filter((row) => row['#']);
  return {
    head,
    amounts: listed.map((row) => Number(row.المبلغ)).sort((one, other) => one - other),
    /** As somebody adds up the column who leaves out what is marked. */
    added: listed.reduce((sum, row) => sum + (isCounted(row.النوع) ? Number(row.المبلغ) : 0), 0),
    last: rows.filter((row) => !row['#']).map((row) => [row.النوع, Number(row.المبلغ)]),
  };
};

const INTERNAL = 'لا يُسلَّم للمريض';
const PART = 'التي تسمح بها صلاحيات';

it('writes what the patient paid, got back and has as credit, and nothing of what the clinic pays', async () => {
  const { head, amounts, added, last } = await exportWith();
  // Of the 120 that were promised, 70 are still owed.
  expect(amounts).toEqual([-30, 60, 70, 100, 400]);
  // The credit is 100 − 60 = 40. The patient paid 400 − 30 + 100 = 470; the 60 taken from credit
  // are not added again, since the deposit already contains them.
  expect(last).toEqual([
    ['رصيد المريض المتبقّي', 40],
    ['مجموع ما دفعه المريض', 470],
  ]);
  // Adding up the unmarked rows by hand must give the same as the total in the file.
  expect(added).toBe(470);
  expect(head).not.toContain(INTERNAL);
  expect(head).not.toContain(PART);
});

it('names the credit that is left as the patient’s page does, also where another currency was handed over', async () => {
  // Too much was paid for a treatment in dollars, in pounds.
  await clinic.db
    .updateTable('transactions')
    .set({ preferred_display_currency: 'SYP' })
    .where('id', '=', 'deposit')
    .execute();
  // The pounds describe what was handed over; the deposit itself stays 100 dollars, so the credit
  // must still be 40 dollars.
  const pounds = { id: 'pounds', transaction_id: 'deposit', currency: 'SYP', amount: 1_300_000 } as const;
  await clinic.insert('transaction_other_currency_amounts', pounds);
  const { last } = await exportWith();
  expect(last[0]).toEqual(['رصيد المريض المتبقّي', 40]);
  expect(await getPatientBalanceByCurrency(clinic.db, { patientProfileId: 'rana' })).toEqual({ USD: 40 });
});

it('counts credit when it is used where the list has no deposits', async () => {
  const { amounts, added, last } = await exportWith({ treatmentId: 'crown' });
  expect(amounts).toEqual([-30, 60, 70, 400]);
  // Without the deposit in the list the 60 from credit count as paid: 400 − 30 + 60 = 430. There
  // is no line for the credit that is left.
  expect(last).toEqual([['مجموع ما دفعه المريض', 430]]);
  expect(added).toBe(430);
});

// Choosing the type or an expense category, here `null`, is enough on its own to bring in the
// clinic's expenses.
it.each<Partial<TransactionFilters>>([{ transactionTypes: ['expense'] }, { expenseCategoryIds: [null] }])(
  'writes the clinic’s own money if that was chosen, and says that it is not for the patient: %j',
  async (filters) => {
    const { head, amounts } = await exportWith(filters);
    // The 90 for the lab are written as a negative amount, because the clinic paid them.
    expect(amounts).toContain(-90);
    expect(amounts).not.toContain(400);
    expect(head).toContain(INTERNAL);
  },
);

it('says that a doctor’s file has only a part, and adds up that part', async () => {
  clinic.refused.add('non_own_transactions.read');
  // It is not on the device of such a member.
  await clinic.db.deleteFrom('transactions').where('id', '=', 'deposit').execute();
  const { head, added, last } = await exportWith();
  expect(head).toContain(PART);
  // With the deposit gone the sum is 430, as for the treatment alone, and no credit is named.
  expect(last).toEqual([['مجموع ما دفعه المريض', 430]]);
  expect(added).toBe(430);
});
