/*
 * Drives the ledger as a user would, on a test clinic with one patient and two treatments. The
 * setup inserts payments, a deposit, its use and an expense, which the tests then search, edit or
 * try to delete. Each test opens the page for the patient or for one treatment and waits for a
 * known row before it looks at anything else. Rows inserted while the page is open must reach it
 * through the clinic's sync.
 */
import { fireEvent, screen, waitFor, within } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { configureFts } from '#/library/data/search/configureFts';
import { EmbeddedAddress } from '#/library/lists/urlState/address';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { PatientIdProvider } from '#/records/patients/PatientIdProvider';
import { CREDIT_SPENT_DELETE_ERROR } from '#/records/payments/payment/deleteTransaction';
import { ImpliedContextProvider } from '#/records/treatments/impliedContext';
import { openTestClinic } from '#test/openTestClinic';
import { PatientLedger } from './PatientLedger';

// Vitest hoists this call above the imports, so the ledger gets the replacement list although it
// is imported earlier.
vi.mock('#/components/lists/PageList', () => import('#test/pageList'));

const PAID = { currency: 'USD', paid_at: '2026-05-04T12:00:00.000Z', organization_id: 'clinic' };
let clinic: Awaited<ReturnType<typeof openTestClinic>>;
type User = Awaited<ReturnType<typeof clinic.show>>;

beforeEach(async () => {
  clinic = await openTestClinic();
  await configureFts(clinic);
  await clinic.insert('patient_profiles', { id: 'rana', organization_id: 'clinic' });
  for (const id of ['crown', 'bridge'])
    await clinic.insert('treatments', { id, patient_profile_id: 'rana', currency: 'USD', amount: 500 });
  const ofRana = { ...PAID, patient_profile_id: 'rana' };
  const payment = { ...ofRana, kind: 'paid_by_patient_to_organization' };
  // With the 50 from credit below, 480 of the crown's 500 are paid. The 20 that remain are the
  // amount of the promise in a later test.
  await clinic.insert('transactions', { ...payment, id: 'for-crown', treatment_id: 'crown', amount: 430 });
  await clinic.insert('transactions', { ...payment, id: 'for-bridge', treatment_id: 'bridge', amount: 20 });
  // Used up entirely by `from-credit`, which is why the last test cannot delete it.
  await clinic.insert('transactions', { ...ofRana, id: 'deposit', kind: 'paid_by_patient_as_credit', amount: 50 });
  await clinic.insert('transactions', {
    ...ofRana,
    id: 'from-credit',
    kind: 'patient_credit_applied_to_treatment',
    treatment_id: 'crown',
    amount: 50,
  });
  // The only row with notes, so searching for a word of them hides the payments. It names the
  // treatment but no patient.
  const spent = { ...PAID, kind: 'paid_by_organization_as_expense', treatment_id: 'crown' };
  await clinic.insert('transactions', { ...spent, id: 'gold', amount: 60, notes: 'مادة الزرع' });
});
afterEach(() => clinic.close());

/**
 * The crown's payment appears on the patient's page and on the crown's, so it serves as the sign
 * that rows have loaded. Without that wait, a check that some row is absent could pass on an empty
 * list.
 */
const open = async (treatmentId?: string) => {
  const user = await clinic.show(
    <UserProvider value={{ userId: 'sami' } as UserContextValue}>
      <EmbeddedAddress>
        <PatientIdProvider patientId="rana">
          <ImpliedContextProvider treatmentId={treatmentId}>
            <PatientLedger />
          </ImpliedContextProvider>
        </PatientIdProvider>
      </EmbeddedAddress>
    </UserProvider>,
  );
  await screen.findByTestId('transaction-for-crown');
  return user;
};
/**
 * Searches from the parent of the marked element, where exactly one button must be found. The menu
 * entry is then looked up on the whole screen.
 */
const edit = async (user: User, id: string) => {
  const row = (await screen.findByTestId(`transaction-${id}`)).parentElement as HTMLElement;
  await user.click(await within(row).findByRole('button'));
  await user.click(await screen.findByText('تعديل'));
};

it('shows and searches the payments and expenses of a treatment', async () => {
  const user = await open('crown');
  expect(screen.queryByTestId('transaction-for-bridge')).toBeNull();
  await user.type(screen.getByTestId('patient-transactions-search'), 'مادة');
  await waitFor(() => expect(screen.queryByTestId('transaction-for-crown')).toBeNull());
  await edit(user, 'gold');
  expect(await screen.findByTestId('expense-amount')).toHaveProperty('value', '60');
  // Not offered: the page is that of the treatment.
  expect(screen.queryByTestId('expense-treatment')).toBeNull();
});

it('says of a promise that its treatment has been paid off otherwise', async () => {
  const due = { ...PAID, kind: 'paid_by_patient_to_organization', treatment_id: 'crown', amount: 20, paid_at: null };
  await clinic.insert('transactions', { ...due, id: 'promise', due_at: '2026-06-01T12:00:00.000Z' });
  await open();
  // A function, so that each check reads the current text and not that from before the sync.
  const promise = () => screen.getByTestId('transaction-promise').textContent;
  expect(promise()).toContain('تستحق');
  // Brings the crown to 430 + 50 + 20 = 500. The promise keeps its row, but nothing is left for it
  // to pay.
  await clinic.insert('transactions', { ...due, id: 'sooner', paid_at: PAID.paid_at });
  await clinic.sync();
  await waitFor(() => expect(promise()).toContain('لم تعد مطلوبة'));
  expect(promise()).not.toContain('تستحق');
});

it('opens a deposit in the form of payments, and does not delete it there once it was used', async () => {
  const user = await open();
  await edit(user, 'deposit');
  await screen.findAllByRole('heading', { name: 'تعديل إيداع رصيد' });
  fireEvent.click(screen.getByText('حذف'));
  fireEvent.click(await screen.findByRole('button', { name: 'حذف الدفعة' }));
  await screen.findByText(CREDIT_SPENT_DELETE_ERROR);
  // The refusal must leave the form open, with the error shown, rather than close it as if the
  // deposit were gone.
  expect(screen.getByTestId('payment-edit-form')).toBeTruthy();
});
