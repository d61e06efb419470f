/*
 * Records money on a desktop while the server is stopped, and checks that a phone of the same
 * owner shows the same wallets later. Before the tests, a patient with two treatments is added and
 * both devices are signed in. The two tests belong together: the first stops the server, the
 * second goes on without it and restarts it near its end. Wallets are compared through a helper
 * that also holds what the page shows against the ledger it reads.
 */
import { readFile } from 'node:fs/promises';
import { DAY_MS } from '@quorvelane/domain/durations';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, openClinic, PHONE } from './support/clinic.ts';
import { readLedger } from './support/readMoney.ts';
import { waitForAppCache } from './support/waitForAppCache.ts';
import { waitForFirstSync } from './support/waitForFirstSync.ts';

/**
 * Both texts serve as search terms, and find just what these tests have added.
 */
const PATIENT = 'زبرجدة';
const NOTE = 'قفازات خضراء';

let clinic: Clinic;
let desktop: Page;
let phone: Page;
let organizationId: string;
let patientId: string;

beforeAll(async () => {
  clinic = await openClinic();
  organizationId = clinic.memberOf('doctor').organization_id ?? '';
  const since = new Date(Date.now() - 30 * DAY_MS).toISOString();
  const times = { created_at: since, updated_at: since };
  patientId = clinic.add('patient_profiles', { organization_id: organizationId, first_name: PATIENT, ...times });
  const [service] = clinic.server.services.rows.find('treatment_types', {});
  // Together 150, which is the payment taken later: it covers both treatments fully and so falls
  // into parts of 100 and 50.
  for (const amount of [100, 50]) {
    clinic.add('treatments', {
      patient_profile_id: patientId,
      treatment_type_id: service?.id,
      amount,
      currency: 'USD',
      starts_at: since,
      ...times,
    });
  }
  [desktop, phone] = await Promise.all([clinic.signIn('owner', DESKTOP), clinic.signIn('owner', PHONE)]);
  await Promise.all([desktop, phone].map((page) => page.getByRole('link', { name: /^المعاملات/ }).click()));
});
afterAll(() => clinic.close());

/**
 * Waiting until the layer is gone proves that it was accepted, and frees the page beneath for the
 * next press.
 */
const save = async (page: Page, layer: string, button = 'form-save') => {
  await page.getByTestId(button).click();
  await page.getByTestId(layer).waitFor({ state: 'detached' });
};
const chooseForDollars = async (action: string) => {
  await desktop.getByTestId('wallet-card-menu-USD').click();
  await desktop.getByRole('menuitem', { name: action }).click();
};
/**
 * Each reading is a check as well: it fails when the wallets on the page differ from those of the
 * ledger.
 */
const walletsOn = async (page: Page) => {
  const { wallets, shownWallets } = await readLedger(page, '', organizationId);
  expect(shownWallets).toEqual(wallets);
  return wallets;
};

it('takes a payment for two treatments without a network, adds a note and deletes one part', async () => {
  // Both devices need their data and the app itself before the server stops. The phone too, as it
  // stays without a server until the second test.
  await Promise.all([desktop, phone].flatMap((page) => [waitForFirstSync(page), waitForAppCache(page)]));
  await clinic.server.stop();
  await desktop.getByTestId('take-payment-button').click();
  await desktop.getByTestId('quick-payment-patient').click();
  await desktop.getByTestId('quick-payment-patient-search').fill(PATIENT);
  await desktop.getByTestId(`quick-payment-patient-option-${patientId}`).click();
  await desktop.getByTestId('quick-payment-amount').fill('150');
  await save(desktop, 'quick-payment');

  // With the list narrowed to this patient, the day's net holds this payment alone, so it can be
  // compared with 150.
  await desktop.getByTestId('transaction-filters-patients').hover();
  await desktop.getByTestId('transaction-filters-patients-search').fill(PATIENT);
  await desktop.getByRole('checkbox', { name: PATIENT }).click();
  await desktop.keyboard.press('Escape');
  await desktop.getByText(/صافي اليوم.*١٥٠/).waitFor();
  const payment = desktop.locator('[data-testid^=payment-]').first();
  // The first menu belongs to the payment as a whole, the last one to a single part. Notes are
  // therefore changed for the whole, while the deletion takes one part.
  await payment.getByTestId('transaction-menu').first().click();
  await desktop.getByTestId('transaction-menu-edit').click();
  await desktop.getByTestId('quick-payment-notes').fill('دُفعت نقدًا');
  await save(desktop, 'payment-group-form');
  await payment.getByText('دُفعت نقدًا').first().waitFor();
  await payment.getByTestId('transaction-menu').last().click();
  await desktop.getByTestId('transaction-menu-delete').click();
  await desktop.getByTestId('question-dialog').getByRole('button', { name: 'حذف' }).click();
  // Either sum is right, as it depends on which part stands last: without the 50 there remain 100,
  // without the 100 there remain 50.
  await desktop.getByText(/صافي اليوم.*(١٠٠|٥٠)/).waitFor();
  // A single remaining part is no longer listed as a payment of several.
  await payment.waitFor({ state: 'detached' });
  expect(clinic.faults).toEqual([]);
});

it('records an expense, a transfer and a counted wallet offline, exports them, and shows them on another device later', async () => {
  // Lifts the filter on the patient that the first test left, since the expense belongs to no
  // patient and wouldn't be listed.
  await desktop.getByTestId('transaction-filters').getByRole('checkbox', { name: 'الكل' }).click();
  await desktop.getByTestId('record-expense-button').click();
  await desktop.getByTestId('expense-amount').fill('40');
  await desktop.getByTestId('expense-notes').fill(NOTE);
  await save(desktop, 'expense-form');
  const pounds = ' SYP_adjusted2026';
  // Read after the expense and before the transfer, so that just the transfer and the count have
  // to be added to it.
  const before = await walletsOn(desktop);

  await chooseForDollars('تحويل من هذه المحفظة');
  await desktop.getByTestId('wallet-transfer-to').click();
  await desktop.getByRole('option', { name: /صندوق الليرة/ }).click();
  await desktop.getByTestId('wallet-transfer-amount').fill('10');
  await desktop.getByTestId('wallet-transfer-toAmount').fill('1300');
  await save(desktop, 'wallet-transfer', 'wallet-transfer-submit');
  await chooseForDollars('تصحيح');
  await desktop.getByTestId('balance-wallet-on-hand').fill('777');
  await save(desktop, 'balance-wallet', 'balance-wallet-save');
  // Counting sets the dollars to 777, whatever the expense and the 10 sent away had left. The
  // pounds grow by the 1300 received, from 0 if there was no such wallet. Rounding to hundredths
  // removes the tiny errors of adding fractions: 0.1 + 0.2 would otherwise not equal 0.3.
  const counted = { ...before, ' USD': 777, [pounds]: Math.round(((before[pounds] ?? 0) + 1300) * 100) / 100 };
  expect(await walletsOn(desktop)).toEqual(counted);
  await desktop.getByTestId('wallet-card-USD').filter({ hasText: '٧٧٧' }).waitFor();

  const found = (page: Page) => page.locator('[data-testid^=transaction-]', { hasText: NOTE }).first();
  await desktop.getByTestId('transaction-search').fill(NOTE);
  await found(desktop).waitFor();
  // The wait begins before the press, or a quick download could be missed.
  const download = desktop.waitForEvent('download');
  await desktop.getByTestId('export-button').click();
  await desktop.getByTestId('export-csv').click();
  const lines = (await readFile(await (await download).path(), 'utf8')).split(/\r?\n/);
  // The note must stand in exactly one line of data. Lines that begin with # aren't counted, even
  // if they contain it.
  expect(lines.filter((line) => line.includes(NOTE) && !line.startsWith('#'))).toEqual([expect.stringContaining('40')]);

  await clinic.server.restart();
  await phone.getByTestId('all-transactions-link').tap();
  await phone.getByTestId('transaction-search').fill(NOTE);
  await found(phone).waitFor();
  // Polled, because what the desktop recorded offline reaches the phone some time after the
  // restart.
  await expect.poll(() => walletsOn(phone)).toEqual(counted);
  expect(clinic.faults).toEqual([]);
});
