/*
 * Pays what a clinic owes to a lab and to a member, and checks what each person may see of it. The
 * setup writes a rate, treatments that were paid for and five lab works straight into the store,
 * then signs in the owner on a desktop and the doctor on a phone. Both pages stay open through all
 * tests, so each test goes on from where the page was left. The amounts are chosen so that shares
 * and conversions come out even.
 */
import { DAY_MS } from '@quorvelane/domain/durations';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, openClinic, PHONE } from './support/clinic.ts';
import { waitForFirstSync } from './support/waitForFirstSync.ts';

const POUNDS = 'SYP_adjusted2026';
const WORKS = ['تاج أول', 'تاج ثانٍ', 'تاج ثالث', 'جسر', 'وجه خزفي'];

let clinic: Clinic;
let owner: Page;
let doctor: Page;
let labId: string;
let works: string[];
/** The assistant has earned nothing but what is added here. */
let assistantId: string;

/**
 * Thirty days back, so that the treatments and payments lie in the past when the accounts are
 * added up.
 */
const since = new Date(Date.now() - 30 * DAY_MS).toISOString();
const times = { created_at: since, updated_at: since };

beforeAll(async () => {
  clinic = await openClinic();
  assistantId = clinic.memberOf('assistant').id;
  const organization_id = clinic.memberOf('doctor').organization_id ?? '';
  clinic.add('currency_rates', {
    organization_id,
    one_of_currency: 'USD',
    equals_x_of_currency: POUNDS,
    buy_rate: 130,
    sell_rate: 130,
    timestamp: new Date().toISOString(),
    ...times,
  });
  const patientId = clinic.add('patient_profiles', { organization_id, first_name: 'عقيقة', ...times });
  const [service] = clinic.server.services.rows.find('treatment_types', {});
  // Adds a treatment and the patient's payment of the whole price. Half of the price is the
  // assistant's share.
  const treat = (amount: number) => {
    const money = { amount, currency: 'USD' };
    const treatmentId = clinic.add('treatments', {
      patient_profile_id: patientId,
      treatment_type_id: service?.id,
      assigned_organization_member_id: assistantId,
      assigned_organization_member_profit_share: 0.5,
      starts_at: since,
      ...money,
      ...times,
    });
    clinic.add('transactions', {
      organization_id,
      kind: 'paid_by_patient_to_organization',
      patient_profile_id: patientId,
      treatment_id: treatmentId,
      paid_at: since,
      ...money,
      ...times,
    });
    return treatmentId;
  };
  // The assistant earns half of 100 and half of 60, which makes the 80 dollars expected below. All
  // the lab works belong to the first treatment.
  const [treatmentId] = [treat(100), treat(60)];
  labId = clinic.add('labs', { organization_id, name: 'مخبر العقيق', ...times });
  works = WORKS.map((name) =>
    clinic.add('lab_work_items', {
      lab_id: labId,
      treatment_id: treatmentId,
      name,
      status: 'completed',
      amount: 1300,
      currency: POUNDS,
      ...times,
    }),
  );
  // Signs in after the data has been written, so it is there for the first sync.
  [owner, doctor] = await Promise.all([clinic.signIn('owner', DESKTOP), clinic.signIn('doctor', PHONE)]);
  await Promise.all([owner, doctor].map((page) => page.getByRole('link', { name: /^المعاملات/ }).click()));
});
afterAll(() => clinic.close());

/**
 * The layer goes away once the form is accepted. A form that is refused stays open, which is why
 * the test of too high a payout clicks the button itself.
 */
const save = async (layer: string) => {
  await owner.getByTestId('form-save').click();
  await owner.getByTestId(layer).waitFor({ state: 'detached' });
};
/** The last button is that of the open account: the one before still lies beneath. */
const startPaying = () => owner.getByTestId('pay-account').last().click();
const enterAmount = (amount: string) => owner.getByTestId('quick-payment-amount').fill(amount);
/**
 * Accounts opened earlier may still lie beneath, so only a visible balance counts.
 */
const balance = (page: Page, text: string | RegExp) =>
  page.getByTestId('account-balance').filter({ hasText: text, visible: true }).waitFor();

it('pays a lab for five works in another currency, and corrects one of the payments', async () => {
  await waitForFirstSync(owner);
  await owner.getByTestId(`lab-account-${labId}`).click();
  // Five works at 1300 pounds each.
  await balance(owner, '٦٬٥٠٠');
  await startPaying();
  const wallet = owner.getByTestId('quick-payment-amount-wallet');
  // The currency that is owed is chosen at first.
  await wallet.and(owner.locator(`[data-currency=${POUNDS}]`)).click();
  await owner.getByRole('option', { name: /صندوق الدولار/ }).click();
  // At 130 pounds to the dollar, 50 dollars are 6500 pounds and settle all five works.
  await enterAmount('50');
  await owner.getByText('إظهار الأعمال بكل العملات').click();
  await save('lab-payment');
  const payment = owner.locator('[data-testid^=payment-]:visible').first();
  await payment.getByText(WORKS[0] ?? '').waitFor();
  await payment.getByTestId('transaction-menu').last().click();
  await owner.getByTestId('transaction-menu-edit').click();
  await owner.getByTestId('expense-notes').fill('سُلّم متأخرًا');
  await save('expense-form');
  await payment.getByText('سُلّم متأخرًا').waitFor();
  // The corrected payment still counts in the currency of the work.
  const paid = () =>
    works.flatMap((lab_work_item_id) => clinic.server.services.rows.find('transactions', { lab_work_item_id }));
  // One payment carries the note, so the correction reached the server and left the other four
  // alone.
  await expect.poll(() => paid().filter(({ notes }) => notes).length).toBe(1);
  // The single sum was split into one transaction for each work, recorded as 1300 pounds although
  // dollars were paid.
  expect(paid().map(({ amount, currency }) => [amount, currency])).toEqual(WORKS.map(() => [1300, POUNDS]));
  expect(clinic.faults).toEqual([]);
});

it('pays a member what was earned, and not more', async () => {
  await owner.getByTestId(`member-account-${assistantId}`).click();
  await balance(owner, '٨٠');
  await startPaying();
  // One more than is owed: the form has to refuse it and stay open for the right amount.
  await enterAmount('81');
  await owner.getByTestId('form-save').click();
  await owner.getByText(/لا يمكن تسديد أكثر من ٨٠/).waitFor();
  await enterAmount('80');
  await save('member-payout');
  await balance(owner, /المدفوع.*٨٠/);
  expect(clinic.faults).toEqual([]);
});

it('shows a doctor the own account alone, with nothing to pay out', async () => {
  const { id } = clinic.memberOf('doctor');
  await waitForFirstSync(doctor);
  // Playwright refuses to act when several elements match, so this also proves that the doctor
  // sees a single member's account. `tap` needs a device with touch, hence the phone.
  await doctor.getByTestId(/^member-account-/).tap();
  await balance(doctor, 'المتبقي لك');
  expect(new URL(doctor.url()).pathname).toContain(id);
  expect(await doctor.getByTestId('pay-account').count()).toBe(0);
  // Hiding the other accounts isn't enough: the address of the assistant's account, opened
  // directly, must be refused as well.
  await doctor.goto(`/transactions/members/${assistantId}`);
  await doctor.getByText('الدخول غير مُصرّح لك').waitFor();
  expect(clinic.faults).toEqual([]);
});
