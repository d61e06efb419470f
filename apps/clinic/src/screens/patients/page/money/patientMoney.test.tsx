/*
 * Renders the tab with a patient's money on top of a test clinic's database and checks what it
 * says about debts, overpayments, credit, currencies and missing rights. `treat` and `pay` write
 * rows, and `open` renders the tab and waits for its first content. Rows written after that need
 * `clinic.sync()` before the screen is expected to follow. Each test has a clinic of its own with
 * a single patient.
 */
import { evaluatePredicate, type PermissionChecker, type PermissionPredicate } from '@quorvelane/domain/permissions';
import { act, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { EmbeddedAddress } from '#/library/lists/urlState/address';
import { EnabledCurrenciesProvider } from '#/library/locale/clinicCurrencies';
import { PermissionCheckerContext } from '#/library/permissions/permissionChecker';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { walletsOptions } from '#/records/money/rates/convertedTotals/useConversionDisplayCurrency';
import { PatientIdProvider } from '#/records/patients/PatientIdProvider';
import { openTestClinic } from '#test/openTestClinic';
import { PatientTransactions } from './PatientTransactions';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  await clinic.db
    .insertInto('patient_profiles')
    .values({ id: 'rana', organization_id: 'clinic', first_name: 'رنا' } as never)
    .execute();
});
afterEach(() => clinic.close());

const treat = (id: string, amount: number, currency = 'USD') =>
  clinic.db
    .insertInto('treatments')
    .values({ id, patient_profile_id: 'rana', amount, currency, created_at: '2026-01-01T08:00:00Z' } as never)
    .execute();
/**
 * Without a treatment, the payment becomes credit of the patient. `given` is spread last, so it
 * can replace the kind or the currency, as the tests on spent credit and on several currencies do.
 */
const pay = (treatment_id: string | null, amount: number, given: object = {}) =>
  clinic.db
    .insertInto('transactions')
    .values({
      id: crypto.randomUUID(),
      organization_id: 'clinic',
      patient_profile_id: 'rana',
      kind: treatment_id ? 'paid_by_patient_to_organization' : 'paid_by_patient_as_credit',
      treatment_id,
      amount,
      currency: 'USD',
      paid_at: '2026-01-02T08:00:00Z',
      ...given,
    } as never)
    .execute();

/**
 * Everything is permitted unless `clinic.refused` holds it, written like `own_transactions.read`.
 * The set is read at each check, so a test may fill it after the clinic was opened.
 */
const isPermitted = (predicate: PermissionPredicate) =>
  evaluatePredicate(predicate, ({ on, action }) => !clinic.refused.has(`${on}.${action}`));
const open = async () => {
  const user = await clinic.show(
    <UserProvider value={{ userId: 'lina' } as UserContextValue}>
      <PermissionCheckerContext value={{ memberId: 'lina', can: isPermitted } as unknown as PermissionChecker}>
        <EnabledCurrenciesProvider value={['SYP_adjusted2026', 'USD', 'EUR']}>
          <EmbeddedAddress>
            <PatientIdProvider patientId="rana">
              <PatientTransactions />
            </PatientIdProvider>
          </EmbeddedAddress>
        </EnabledCurrenciesProvider>
      </PermissionCheckerContext>
    </UserProvider>,
  );
  // The tab renders nothing while it loads. One of these texts ends the wait: what is left, an
  // overpayment, the credit, or the beginning that all three texts for an empty tab share.
  await screen.findAllByText(/المتبقي|مدفوع زيادة|رصيد المريض|^لا م/);
  return user;
};
/**
 * Undefined if there is no such element, so it serves to check that something is absent too.
 */
const textOf = (id: string) => screen.queryByTestId(id)?.textContent;

it('shows what is owed, what was paid and what is left, and takes more', async () => {
  await treat('crown', 705);
  await pay('crown', 430);
  await pay(null, 25);
  await open();
  // 705 less 430 leaves 275. The 25 were paid for no treatment, so they are credit and don't lower
  // what is owed.
  expect(textOf('patient-balance')).toMatch(/^المتبقي.*275.*المدفوع 430 من 705رصيد المريض/);
  expect(textOf('patient-credit-amount-USD')).toContain('25');
  // Credit and a debt stand side by side, so settling is offered; no treatment is overpaid, so
  // there is nothing to convert.
  expect(screen.getByTestId('patient-credit-settle')).toBeTruthy();
  expect(screen.queryByTestId('convert-overpayments-to-credit')).toBeNull();
  expect(screen.getByTestId('take-payment-button')).toBeTruthy();
});

it('shows an overpayment once, and offers to turn it into credit', async () => {
  await treat('crown', 100);
  await pay('crown', 130);
  const user = await open();
  // 130 less 100 is 30 too much. `[^م]*` lets no other label with that letter slip in between, and
  // the end of the pattern makes sure that no card of the credit repeats the amount.
  expect(textOf('patient-balance')).toMatch(/^مدفوع زيادة[^م]*30[^م]*المدفوع 130 من 100$/);
  expect(screen.getByTestId('convert-overpayments-to-credit')).toBeTruthy();
  // With another treatment, the patient owes money: the overpayment moves to the card of the credit.
  await treat('filling', 500);
  await clinic.sync();
  // All treatments now cost 600 and 130 are paid, so 470 are left in total, and that figure no
  // longer reveals the 30 too much on the crown.
  await vi.waitFor(() => expect(textOf('patient-credit-overpaid-USD')).toContain('30'));
  expect(screen.queryByTestId('patient-credit-settle')).toBeNull();
  await user.click(screen.getByTestId('convert-overpayments-to-credit'));
  await screen.findByText(/^دُفع لمعالجة/);
  // Cancelled, so the 30 stay an overpayment and the credit that comes next is the payment of 10
  // alone.
  await user.click(screen.getByRole('button', { name: 'إلغاء' }));
  await pay(null, 10);
  await clinic.sync();
  // Where there is credit as well, the card shows that instead.
  await vi.waitFor(() => expect(textOf('patient-credit-amount-USD')).toContain('10'));
  expect(textOf('patient-credit-overpaid-USD')).toBeUndefined();
});

it('explains credit that two devices have both used', async () => {
  await treat('crown', 100);
  await treat('bridge', 100);
  await pay(null, 100);
  // Each of the two uses the whole credit, as devices do that haven't heard of each other yet: 100
  // less 200 is -100.
  for (const id of ['crown', 'bridge']) await pay(id, 100, { kind: 'patient_credit_applied_to_treatment' });
  await open();
  expect(textOf('patient-credit-amount-USD')).toContain('-100');
  expect(screen.getByTestId('patient-credit-negative')).toBeTruthy();
  // Credit below zero has nothing left to pay a treatment with.
  expect(screen.queryByTestId('patient-credit-settle')).toBeNull();
});

it('adds up several currencies in the one that was chosen, and lists them in the order of the clinic', async () => {
  // Set before the tab is opened, so that the test doesn't depend on a choice made elsewhere.
  act(() => walletsOptions.selectedCurrency.set('USD'));
  // Buying and selling cost the same, so the result doesn't depend on which of the two is used:
  // 13,000 divided by 130 is 100 USD.
  const rate = { one_of_currency: 'USD', equals_x_of_currency: 'SYP_adjusted2026', buy_rate: 130, sell_rate: 130 };
  await clinic.db
    .insertInto('currency_rates')
    .values({ id: 'rate', ...rate, timestamp: new Date().toISOString() } as never)
    .execute();
  await treat('crown', 100);
  await treat('plate', 13_000, 'SYP_adjusted2026');
  await pay('crown', 40);
  await open();
  // 100 and the converted 100 make 200; 40 are paid and 160 left.
  await vi.waitFor(() => expect(textOf('patient-balance')).toMatch(/^المتبقي.*160.*المدفوع 40 من 200/));
  const parts = screen.getAllByTestId(/^patient-balance-(USD|SYP)/);
  // The treatment in USD was entered first, so this order can only come from the list of enabled
  // currencies given in `open`.
  expect(parts.map(({ dataset }) => dataset.testid)).toEqual([
    'patient-balance-SYP_adjusted2026',
    'patient-balance-USD',
  ]);
  // In its own currency the line has 100 less 40, which is 60.
  expect(parts[1]?.textContent).toMatch(/60.*40 من 100$/);
  // Only the total above it is converted.
  expect(textOf('patient-balance')).toMatch(/محوّل إلى العملة المختارة.*60.*40 من 100$/);

  // Once one of two currencies is settled, the headline says all that is left.
  await pay('plate', 13_000, { currency: 'SYP_adjusted2026' });
  await clinic.sync();
  // The 13,000 count as 100 USD, so 140 of 200 are paid and the 60 for the crown are left.
  await vi.waitFor(() => expect(textOf('patient-balance')).toMatch(/^المتبقي.*60.*المدفوع 140 من 200/));
  expect(screen.queryByTestId(/^patient-balance-(USD|SYP)/)).toBeNull();

  await treat('veneer', 50, 'EUR');
  await clinic.sync();
  // No rate was stored for EUR, so the caption about the conversion has to appear.
  await screen.findByTestId('patient-balance-conversion');
  // The lines add up to the sum of what was paid, with the currency that is settled.
  expect(textOf('patient-balance-SYP_adjusted2026')).toMatch(/13.?000 من 13.?000$/);
});

it.each<[string, string[], string, boolean]>([
  ['nobody has paid or owes anything', [], 'لا معاملات مالية لهذا المريض', true],
  [
    'the member reads expenses alone',
    ['own_transactions.read', 'non_own_transactions.read', 'own_transactions.add', 'non_own_transactions.add'],
    'لا مبالغ لعرضها',
    false,
  ],
  ['all of it is for colleagues', ['non_own_transactions.read'], 'لا مبالغ على معالجاتك', false],
])('says why there is nothing when %s', async (_, refused, text, isRecordable) => {
  // Rights are taken away before the tab opens, so its first content already reflects them.
  for (const ability of refused) clinic.refused.add(ability);
  // Payments for it are not on the device of such a member.
  if (!isRecordable) await treat('crown', 100);
  await open();
  await screen.findByText(text);
  // The last case refuses reading alone, not adding, and yet both buttons are missing: an empty
  // tab is read-only for whoever can't read the payments of others.
  expect(Boolean(screen.queryByTestId('take-payment-button'))).toBe(isRecordable);
  expect(Boolean(screen.queryByTestId('record-expense-button'))).toBe(isRecordable);
  // An empty tab has no header, so neither card may stand above the text, even where a treatment
  // of 100 exists.
  expect(screen.queryByTestId('patient-balance')).toBeNull();
  expect(screen.queryByTestId('patient-credit-card')).toBeNull();
});
