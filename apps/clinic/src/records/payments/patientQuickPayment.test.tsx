/*
 * Tests the guard that asks about unused credit before a payment is recorded. Each test gets its
 * own clinic database with one patient; show adds a credit and a treatment and renders a pay
 * button inside the provider. The two callbacks are mocks, and which of them was called tells
 * where the click led.
 */
import { screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { PatientQuickPaymentProvider, useCreditGuardedPayment } from './PatientQuickPaymentProvider';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  await clinic.db.insertInto('patient_profiles').values({ id: 'huda', organization_id: 'clinic' }).execute();
});
afterEach(() => clinic.close());

const [onPay, onSettleCredit] = [vi.fn(), vi.fn()];
// The mocks live as long as the module, so calls from an earlier test would otherwise be counted.
beforeEach(() => void vi.clearAllMocks());
const Pay = () => <button type="button" data-testid="pay" onClick={useCreditGuardedPayment(onPay)} />;

/**
 * The credit is in EUR and the debt in USD, so the tests that expect a question also show that the
 * currencies needn't match.
 */
const show = async (credit: number, debt: number) => {
  await clinic.db
    .insertInto('transactions')
    .values({
      id: 'credit',
      patient_profile_id: 'huda',
      organization_id: 'clinic',
      kind: 'paid_by_patient_as_credit',
      currency: 'EUR',
      amount: credit,
      paid_at: '2026-01-01',
    })
    .execute();
  await clinic.db
    .insertInto('treatments')
    .values({ id: 'crown', patient_profile_id: 'huda', amount: debt, currency: 'USD', created_at: '2026-01-01' })
    .execute();
  return clinic.show(
    <PatientQuickPaymentProvider patientId="huda" organizationId="clinic" onSettleCredit={onSettleCredit}>
      <Pay />
    </PatientQuickPaymentProvider>,
  );
};
/**
 * queryByRole gives null when the button is missing, which lets the tests check that no question
 * is open.
 */
const question = () => screen.queryByRole('button', { name: 'تسوية الرصيد' });

it.each([
  ['nothing to pay', 50, 0],
  ['hardly any credit', 0.004, 50],
])('takes a payment at once with %s', async (_case, credit, debt) => {
  const user = await show(credit, debt);
  // No question is expected here, so there is nothing on screen to wait for; syncing first keeps
  // the click from coming before the data.
  await clinic.sync();
  await user.click(screen.getByTestId('pay'));
  expect(onPay).toHaveBeenCalledOnce();
  expect(question()).toBeNull();
});

it.each([
  ['تسوية الرصيد', onSettleCredit, onPay],
  ['تخطّي الرصيد ومتابعة تسجيل الدفعات', onPay, onSettleCredit],
])('asks first about credit that could pay something: %s', async (answer, called, spared) => {
  const user = await show(50, 50);
  // A click made before the credit is known goes straight to onPay, so the click is repeated until
  // the question opens.
  await waitFor(async () => {
    if (!question()) await user.click(screen.getByTestId('pay'));
    expect(question()).toBeTruthy();
  });
  // Drops the calls from those early clicks, so that the counts below reflect the answer alone.
  onPay.mockClear();
  await user.click(screen.getByRole('button', { name: answer }));
  expect(called).toHaveBeenCalledOnce();
  expect(spared).not.toHaveBeenCalled();
});

// Without a provider around it, the hook must still return a working handler.
it('records a payment without a question outside a patient’s page', async () => {
  const user = await clinic.show(<Pay />);
  await user.click(screen.getByTestId('pay'));
  expect(onPay).toHaveBeenCalledOnce();
});
