/*
 * Checks that payments, credit and deletions add up, on the screen as well as in the ledger
 * beneath it. A phone and a desktop, both signed in as the owner, are shared by all tests. A test
 * adds a patient on the server, waits until the devices have the sums, and often stops the server,
 * so that a device must work alone before the other receives the result. As the clinic's wallets
 * carry over from test to test, they are read at the start and compared as differences, while
 * `holds` compares all the sums.
 */
import { DAY_MS } from '@quorvelane/domain/durations';
import type { StoredRow } from '@quorvelane/domain/tables';
import type { Locator, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, openClinic, PHONE } from './support/clinic.ts';
import { dataSystemOf } from './support/dataSystemOf.ts';
import { type PatientMoney, readLedger, readShownMoney } from './support/readMoney.ts';
import { waitForAppCache } from './support/waitForAppCache.ts';
import { waitForFirstSync } from './support/waitForFirstSync.ts';

const POUNDS = 'SYP_adjusted2026';
/** In new Syrian pounds. */
const POUNDS_A_DOLLAR = 130;

let clinic: Clinic;
let phone: Page;
let desktop: Page;
let organizationId: string;

const since = new Date(Date.now() - 30 * DAY_MS).toISOString();
const times = { created_at: since, updated_at: since };
/**
 * Without `paid`, or with 0, no payment is added, and the treatment is owed in full.
 */
type Treatment = { amount: number; currency?: string; paid?: number };

const addTreatment = (patientId: string, { amount, currency = 'USD', paid }: Treatment) => {
  const { services } = clinic.server;
  const [service] = services.rows.find('treatment_types', {});
  const treatmentId = clinic.add('treatments', {
    patient_profile_id: patientId,
    treatment_type_id: service?.id,
    amount,
    currency,
    starts_at: since,
    ...times,
  });
  if (paid) {
    // The payment is in the treatment's currency and tied to it, so a `paid` above `amount` makes
    // an overpayment of that treatment.
    const payment: Partial<StoredRow<'transactions'>> = {
      organization_id: organizationId,
      kind: 'paid_by_patient_to_organization',
      patient_profile_id: patientId,
      treatment_id: treatmentId,
      amount: paid,
      currency,
      paid_at: since,
      ...times,
    };
    clinic.add('transactions', payment);
  }
  return treatmentId;
};
const addPatient = (first_name: string, ...treatments: Treatment[]) => {
  const patientId = clinic.add('patient_profiles', { organization_id: organizationId, first_name, ...times });
  return { patientId, treatmentIds: treatments.map((treatment) => addTreatment(patientId, treatment)) };
};

beforeAll(async () => {
  clinic = await openClinic();
  organizationId = clinic.memberOf('doctor').organization_id ?? '';
  [phone, desktop] = await Promise.all([clinic.signIn('owner', PHONE), clinic.signIn('owner', DESKTOP)]);
});
afterAll(() => clinic.close());

/**
 * The wallets belong to the clinic, so no patient is named.
 */
const walletsOn = async (page: Page) => (await readLedger(page, '', organizationId)).wallets;

/** Waits until a device has all of a patient's treatments and payments, on which its sums depend. */
const waitForMoney = async (page: Page, patientId: string) => {
  const system = await dataSystemOf(page);
  for (const table of ['treatments', 'transactions'] as const) {
    // The table name comes from the fixed pair above and can stand in the text; the patient's id
    // is passed as a parameter.
    const sql = `select id from ${table} where patient_profile_id = ?`;
    // The function runs inside the page and can't see variables of the test, so the query and the
    // id are handed over as an argument.
    const read = () =>
      system.evaluate(({ powersync }, query) => powersync.getAll(query.sql, [query.patientId]), { sql, patientId });
    const stored = clinic.server.services.rows.find(table, { patient_profile_id: patientId });
    await expect.poll(read).toHaveLength(stored.length);
  }
};
/**
 * Has to be done before a test stops the server: from then on, a device has only the data and the
 * parts of the app that it has already stored.
 */
const openMoney = async (page: Page, patientId: string) => {
  await page.goto(`/patients/${patientId}`);
  await page.getByRole('tab', { name: 'المعاملات المالية' }).click();
  await page.getByTestId('patient-balance').waitFor();
  await Promise.all([waitForFirstSync(page), waitForAppCache(page), waitForMoney(page, patientId)]);
};
const goTo = (page: Page, tab: string) => page.getByRole('tab', { name: tab }).click();

/** Checks that screen, wallets and ledger all have the expected sums, to the cent. */
const holds = async (page: Page, patientId: string, expected: PatientMoney, wallets: Record<string, number>) => {
  const { balances, credit } = expected;
  // The headline is in dollars. With 245 due and 230 paid in dollars, and 6500 due and paid in
  // pounds at 130 a dollar, it is 295 due, 280 paid and 15 left.
  const headline = balance(0, 0);
  for (const [currency, { left, paid, total }] of Object.entries(balances)) {
    const rate = currency === POUNDS ? POUNDS_A_DOLLAR : 1;
    headline.left += left / rate;
    headline.paid += paid / rate;
    headline.total += total / rate;
  }
  // No `parts` by currency: settled ones have none, and if only dollars are owed, the headline says it.
  const shown = { headline, parts: {}, credit };
  // The screen is polled until it has settled; the ledger is read after that, once.
  await expect.poll(() => readShownMoney(page, Object.keys(balances))).toEqual(shown);
  const ledger = await readLedger(page, patientId, organizationId);
  expect(ledger.patient).toEqual(expected);
  expect(ledger.wallets).toEqual(wallets);
  expect(ledger.shownWallets).toEqual(wallets);
};

/**
 * `left` has no sign: 180 due with 200 paid gives 20, as does 200 due with 180 paid. The other two
 * numbers tell which it is.
 */
const balance = (total: number, paid: number) => ({ total, paid, left: Math.abs(total - paid) });
/** The wallets with what came into the default one of a currency, or went out of it. */
const plus = (wallets: Record<string, number>, amount: number, currency = 'USD') => {
  // The default wallet's key is a space and the currency. A wallet that isn't there yet counts as
  // 0, and rounding to cents keeps 0.1 + 0.2 at 0.3, as the sums are compared exactly.
  const key = ` ${currency}`;
  return { ...wallets, [key]: Math.round(((wallets[key] ?? 0) + amount) * 100) / 100 };
};

/**
 * Leaves the form open, so that a test can still decide about the excess before it saves.
 */
const take = async (page: Page, amount: string) => {
  await page.getByTestId('take-payment-button').click();
  await page.getByTestId('quick-payment-amount').fill(amount);
};
/**
 * The layer closes after saving, and waiting for that keeps the next press from landing on it.
 */
const save = async (page: Page, layer: string) => {
  await page.getByTestId('form-save').click();
  await page.getByTestId(layer).waitFor({ state: 'detached' });
};
const settle = async (page: Page) => {
  await page.getByTestId('patient-credit-settle').click();
  // The treatments to settle must be listed before saving; they are taken as the form proposes
  // them.
  await page.getByTestId('credit-settlement').getByRole('checkbox').first().waitFor();
  await save(page, 'credit-settlement');
};
const answer = async (page: Page, choice: string) => {
  const question = page.getByTestId('question-dialog');
  await question.getByRole('button', { name: choice }).click();
  // A press while the question is closing may be lost.
  await question.waitFor({ state: 'detached' });
};
const convertOverpayment = async (page: Page) => {
  await page.getByTestId('convert-overpayments-to-credit').click();
  await answer(page, 'تحويل الزيادة إلى رصيد');
};
const deleteTreatment = async (page: Page, treatmentId: string, choice: string) => {
  await goTo(page, 'المعالجات');
  const row = page.getByTestId(`treatment-row-${treatmentId}`);
  // The menu stands beside the row and not inside it, so it is looked up from their common parent.
  await row.locator('..').getByTestId('treatment-row-menu').click();
  await page.getByRole('menuitem', { name: 'حذف المعالجة' }).click();
  await answer(page, choice);
  await row.waitFor({ state: 'detached' });
  // Returns to the tab with the sums, which `holds` reads from the page as it is.
  await goTo(page, 'المعاملات المالية');
};

it('shares one payment out among three treatments in two currencies, and uses the rest as credit later', async () => {
  // Buying and selling have the same rate, so it makes no difference which one a sum uses.
  clinic.add('currency_rates', {
    organization_id: organizationId,
    one_of_currency: 'USD',
    equals_x_of_currency: POUNDS,
    buy_rate: POUNDS_A_DOLLAR,
    sell_rate: POUNDS_A_DOLLAR,
    timestamp: new Date().toISOString(),
    ...times,
  });
  // Worth 200, 50 and 30 dollars, since 6500 pounds at 130 are 50. That makes 280, and a payment
  // of 300 leaves 20.
  const { patientId } = addPatient('ياقوتة', { amount: 200 }, { amount: 6500, currency: POUNDS }, { amount: 30 });
  await Promise.all([openMoney(phone, patientId), openMoney(desktop, patientId)]);
  const before = await walletsOn(phone);

  await clinic.server.stop();
  await take(phone, '300');
  await phone.getByTestId('quick-payment-excess').click();
  await save(phone, 'quick-payment');
  const paid = { balances: { USD: balance(230, 230), [POUNDS]: balance(6500, 6500) }, credit: { USD: 20 } };
  // The wallet gains all 300 in dollars, although 50 of them pay for a treatment in pounds.
  await holds(phone, patientId, paid, plus(before, 300));

  await clinic.server.restart();
  await holds(desktop, patientId, paid, plus(before, 300));

  addTreatment(patientId, { amount: 15 });
  const owing = { ...paid, balances: { ...paid.balances, USD: balance(245, 230) } };
  // Also makes sure that the new treatment has reached the desktop before the server stops again.
  await holds(desktop, patientId, owing, plus(before, 300));
  await clinic.server.stop();
  await settle(desktop);
  // 15 of the 20 in credit go to the new treatment, and 5 remain. The wallets stay the same,
  // because the cash came in earlier.
  const settled = { balances: { ...paid.balances, USD: balance(245, 245) }, credit: { USD: 5 } };
  await holds(desktop, patientId, settled, plus(before, 300));
  await clinic.server.restart();
  await holds(phone, patientId, settled, plus(before, 300));
  expect(clinic.faults).toEqual([]);
});

it('turns overpayments into credit, and deletes treatments with their payments or keeps these as credit', async () => {
  const paid = [
    { amount: 100, paid: 130 },
    { amount: 50, paid: 50 },
    { amount: 60, paid: 60 },
  ];
  const { patientId, treatmentIds } = addPatient('زمرّدة', ...paid);
  // The first treatment is only overpaid, not deleted, so its id isn't needed.
  const [, filling = '', veneer = ''] = treatmentIds;
  await Promise.all([openMoney(phone, patientId), openMoney(desktop, patientId)]);
  const before = await walletsOn(desktop);

  await clinic.server.stop();
  await convertOverpayment(desktop);
  // 240 were paid for 210. The 30 too many become credit, and the money stays in the wallet.
  await holds(desktop, patientId, { balances: { USD: balance(210, 210) }, credit: { USD: 30 } }, before);
  await deleteTreatment(desktop, filling, 'حذف المعالجة ودفعاتها');
  // Deleting a treatment with its payment takes the 50 out of the treatments and out of the
  // wallet, and leaves the credit alone.
  await holds(desktop, patientId, { balances: { USD: balance(160, 160) }, credit: { USD: 30 } }, plus(before, -50));
  await deleteTreatment(desktop, veneer, 'تحويل المبالغ المدفوعة إلى رصيد وحذف المعالجة');
  // Here the payment of 60 is kept and joins the 30 in credit. What is left is the first
  // treatment, and the wallet doesn't change.
  const left = { balances: { USD: balance(100, 100) }, credit: { USD: 90 } };
  await holds(desktop, patientId, left, plus(before, -50));

  await clinic.server.restart();
  await holds(phone, patientId, left, plus(before, -50));
  expect(clinic.faults).toEqual([]);
});

it('loses and makes no money when two devices do the same at once', async () => {
  const treatments = [{ amount: 100, paid: 130 }, { amount: 60, paid: 60 }, { amount: 80 }];
  const { patientId, treatmentIds } = addPatient('مرجانة', ...treatments);
  const [, veneer = ''] = treatmentIds;
  const devices = [phone, desktop];
  await Promise.all(devices.map((page) => openMoney(page, patientId)));
  const before = await walletsOn(phone);

  // With the server stopped, neither device learns what the other does, and both start from the
  // same sums.
  await clinic.server.stop();
  await Promise.all(
    devices.map(async (page) => {
      await take(page, '20');
      await save(page, 'quick-payment');
      await convertOverpayment(page);
      await deleteTreatment(page, veneer, 'تحويل المبالغ المدفوعة إلى رصيد وحذف المعالجة');
      await settle(page);
      // Of the third treatment's 80, 20 are paid in cash and 60 from a credit of 30 + 60, which
      // leaves 30. The two remaining treatments make 180.
      const alone = { balances: { USD: balance(180, 180) }, credit: { USD: 30 } };
      await holds(page, patientId, alone, plus(before, 20));
    }),
  );
  await clinic.server.restart();
  // Both took 20 in cash, so the patient has paid 20 too much. The credit that both used is used once.
  const together = { balances: { USD: balance(180, 200) }, credit: { USD: 30 } };
  // The wallet gains 40, as both payments were real. Converting, deleting and settling were done
  // twice but count once, or the credit would differ from 30.
  await Promise.all(devices.map((page) => holds(page, patientId, together, plus(before, 40))));
  expect(clinic.faults).toEqual([]);
});

it('opens the settlement of credit by a link, and only once', async () => {
  // The 30 paid too much for the first treatment are just what the second one costs.
  const { patientId, treatmentIds } = addPatient('فيروزة', { amount: 40, paid: 70 }, { amount: 30 });
  await openMoney(desktop, patientId);
  await convertOverpayment(desktop);
  await desktop.getByTestId('patient-credit-settle').waitFor();
  const layer = desktop.getByTestId('credit-settlement');
  for (const page of ['transactions', `treatments/${treatmentIds[1]}`]) {
    await desktop.goto(`/patients/${patientId}/${page}?action=settleCredit`);
    await layer.getByRole('checkbox').first().waitFor();
    // The action leaves the address once it has been carried out, so a reload wouldn't open the
    // settlement again.
    await expect.poll(() => new URL(desktop.url()).search).toBe('');
  }
  // Nothing is saved on the first page, so the credit is still there to be settled on the second,
  // that of the treatment itself.
  await save(desktop, 'credit-settlement');
  await desktop.getByTestId('treatment-figures').getByText('مدفوعة بالكامل').waitFor();
  expect(clinic.faults).toEqual([]);
});

/** A phone's keyboard covers the page without making it smaller. */
const showKeyboard = (page: Page, height: number) =>
  page.evaluate((covered) => {
    const seen = window.visualViewport;
    if (!seen) throw new Error('This browser has no visual viewport');
    // Replaces the height on this one object. It must stay configurable, because a second call
    // defines it again, with 0 to hide the keyboard. With a window of 800 and 330 covered, it
    // reads 470.
    Object.defineProperty(seen, 'height', { configurable: true, get: () => window.innerHeight - covered });
    // Changing the property announces nothing by itself, and the page measures again only when
    // told of a resize.
    seen.dispatchEvent(new Event('resize'));
  }, height);

it('puts the cursor into the amount of a payment on a phone, and shows what is typed above the keyboard', async () => {
  const { patientId, treatmentIds } = addPatient('فيروزة', { amount: 40 });
  await openMoney(phone, patientId);
  await phone.getByTestId('take-payment-button').getByText('قبض دفعة').click();
  await phone.getByTestId('quick-payment-section-details').click();
  const note = phone.getByTestId('quick-payment-notes');
  await note.fill('نقدًا');
  await showKeyboard(phone, 330);
  const bottomOf = async (element: Locator) => {
    const box = await element.boundingBox();
    // Without a box the result is NaN, which is never greater than 0, so the poll below goes on.
    return box ? box.y + box.height : Number.NaN;
  };
  // The space between the end of the note and the top of the save button: 440 and 460 give 20. A
  // negative number means that the button covers the note.
  const room = async () => ((await phone.getByTestId('form-save').boundingBox())?.y ?? 0) - (await bottomOf(note));
  await expect.poll(room).toBeGreaterThan(0);
  await showKeyboard(phone, 0);
  // The names of currencies beside the amount are long, and must not widen the form.
  await phone.setViewportSize({ ...PHONE.viewport, width: 320 });
  // A form that is too wide sticks out to the left on a right-to-left page, which would push the
  // button to a negative x.
  await expect.poll(async () => (await phone.getByTestId('form-save').boundingBox())?.x).toBeGreaterThan(0);
  // The phone is shared by the tests, so it gets its size back.
  await phone.setViewportSize(PHONE.viewport);
  await phone.getByTestId('layer-close-button').click();
  // The note was changed, so closing asks first.
  await answer(phone, 'إغلاق دون حفظ');

  await goTo(phone, 'المعالجات');
  const row = phone.getByTestId(`treatment-row-${treatmentIds[0]}`);
  await row.locator('..').getByTestId('treatment-row-menu').click();
  await phone.getByRole('menuitem', { name: 'قبض دفعة' }).click();
  // Nothing has pressed the field: the form has to put the cursor there itself. The typing below
  // goes wherever the focus is, so this wait comes first.
  await phone.locator('[data-testid="payment-amount"]:focus').waitFor();
  await phone.keyboard.type('40');
  await save(phone, 'treatment-payment-form');
  await goTo(phone, 'المعاملات المالية');
  await expect.poll(() => readShownMoney(phone, ['USD'])).toEqual({ headline: balance(40, 40), parts: {}, credit: {} });
  expect(clinic.faults).toEqual([]);
});
