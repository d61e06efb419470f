/*
 * Checks the insights tab by comparing what it shows before and after a change, and by adding up
 * rows with SQL in the device's own database. The owner's phone is shared by the first three
 * tests, so the period, currency and clinic that one test chooses are still chosen in the next.
 * The first test adds a rate and a payment and watches both devices; the second and third change
 * what the phone shows; the last uses a doctor whose rights are too few for the sums.
 */
import { roundToCents } from '@quorvelane/domain/currencies';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, openClinic, PHONE } from './support/clinic.ts';
import { dataSystemOf } from './support/dataSystemOf.ts';
import { numbersIn, numbersOf } from './support/readMoney.ts';
import { waitForAppCache } from './support/waitForAppCache.ts';
import { waitForFirstSync } from './support/waitForFirstSync.ts';

const POUNDS = 'SYP_adjusted2026';
/**
 * At this rate the 6500 pounds of a payment are worth 6500 / 130 = 50 dollars, which is what the
 * sums must grow by later.
 */
const POUNDS_A_DOLLAR = 130;

let clinic: Clinic;
let phone: Page;
let organization_id: string;

beforeAll(async () => {
  clinic = await openClinic();
  // The doctor's clinic, to which the added rows belong and whose expenses are queried.
  organization_id = clinic.memberOf('doctor').organization_id ?? '';
  phone = await clinic.signIn('owner', PHONE);
});
afterAll(() => clinic.close());

const open = async (page: Page) => {
  await page.getByTestId('tab-insights').click();
  await page.getByTestId('insights-headline').waitFor();
};

/** The headline's profit, what patients paid, and what was spent. Waits for it: it is away while a clinic is opened. */
const readHeadline = async (page: Page) => {
  // Relies on the order of the numbers in the headline; the third one is passed over.
  const [profit, paid, , spent] = numbersOf(await page.getByTestId('insights-headline').innerText());
  return { profit, paid, spent };
};

/** How many records lack an amount in the chosen currency. */
const readMissing = async (page: Page) => (await numbersIn(page.getByTestId('missing-conversions')))[0] ?? 0;

/** Takes 6500 pounds for a treatment, as the device would. */
const pay = async (page: Page, links: { organization_id: string; patient_profile_id: string; treatment_id: string }) =>
  (await dataSystemOf(page)).evaluate(
    ({ powersync }, [currency, ...ids]) =>
      powersync.execute(
        `insert into transactions (id, kind, amount, currency, organization_id, patient_profile_id, treatment_id, paid_at)
          values (uuid(), 'paid_by_patient_to_organization', 6500, ?, ?, ?, ?, strftime('%Y-%m-%dT%H:%M:%fZ'))`,
        [currency, ...ids],
      ),
    [POUNDS, links.organization_id, links.patient_profile_id, links.treatment_id],
  );

/** What was spent in a month, added up here from the ledger's rows. */
const spentInMonth = async (page: Page, month: Date) => {
  // From local midnight on the first of the month up to, but not including, the first of the next.
  // Month 12 rolls over, so December ends on January 1 of the following year.
  const [start, end] = [month, new Date(month.getFullYear(), month.getMonth() + 1)].map((day) => day.toISOString());
  const rows = await (await dataSystemOf(page)).evaluate(
    ({ powersync }, parameters) =>
      powersync.getAll<{ currency: string; amount: number; converted: number | null }>(
        `select currency, amount, (select amount from transaction_other_currency_amounts as other
          where transaction_id = transactions.id and other.currency = 'USD' order by updated_at desc limit 1) as converted
          from transactions where organization_id = ? and kind = 'paid_by_organization_as_expense'
          and paid_at >= ? and paid_at < ?`,
        parameters,
      ),
    [organization_id, start, end],
  );
  // A dollar row counts with its own amount, another with its latest worth in dollars. A row that
  // has no such worth yet adds 0.
  const sum = rows.reduce((total, row) => total + ((row.currency === 'USD' ? row.amount : row.converted) ?? 0), 0);
  return roundToCents(sum);
};

it('counts a payment in pounds as missing until the network brings its worth, then also on another device', async () => {
  const now = new Date().toISOString();
  const times = { created_at: now, updated_at: now };
  // Buying and selling cost the same, so the expected worth doesn't depend on which of the two
  // rates is used.
  const rates = { buy_rate: POUNDS_A_DOLLAR, sell_rate: POUNDS_A_DOLLAR, timestamp: now };
  const pair = { one_of_currency: 'USD', equals_x_of_currency: POUNDS };
  clinic.add('currency_rates', { organization_id, ...pair, ...rates, ...times });
  const patient_profile_id = clinic.add('patient_profiles', { organization_id, first_name: 'ياقوتة', ...times });
  const treatment_id = clinic.add('treatments', {
    patient_profile_id,
    amount: 6500,
    currency: POUNDS,
    starts_at: now,
    ...times,
  });
  const desktop = await clinic.signIn('owner', DESKTOP);
  const devices = [phone, desktop];
  // Sync and cache must be complete on both devices before the server stops, since the desktop has
  // to take the payment without it.
  await Promise.all(devices.flatMap((page) => [waitForFirstSync(page), waitForAppCache(page)]));
  await Promise.all(devices.map(open));
  const read = async (page: Page) => ({ ...(await readHeadline(page)), missing: await readMissing(page) });
  const before = await read(desktop);
  // Both devices start from equal figures, so one set of expected values serves for both.
  expect(await read(phone)).toEqual(before);

  await clinic.server.stop();
  await pay(desktop, { organization_id, patient_profile_id, treatment_id });
  // The payment is in the desktop's database but has no worth in dollars yet: the sums stay, and
  // one more record is reported as missing.
  await expect.poll(() => read(desktop)).toEqual({ ...before, missing: (before.missing ?? 0) + 1 });

  await clinic.server.restart();
  // Profit and paid both rise by 50, while spent stays. The missing count falls back to what it
  // was before the payment.
  const [profit, paid] = [before.profit, before.paid].map((sum) => roundToCents((sum ?? 0) + 50));
  const after = { ...before, profit, paid };
  // The phone took no part in the payment, so it can only get there through the server.
  for (const page of devices) await expect.poll(() => read(page)).toEqual(after);
  expect(clinic.faults).toEqual([]);
});

it("goes back to a month's figures, and remembers period, currency and how panels divide them", async () => {
  await waitForFirstSync(phone);
  await open(phone);
  const today = new Date();
  // In January the month is -1, which JavaScript turns into December of the year before.
  const lastMonth = new Date(today.getFullYear(), today.getMonth() - 1);
  await phone.getByRole('button', { name: 'الفترة السابقة' }).tap();
  const spent = await spentInMonth(phone, lastMonth);
  // Without an expense in that month, a headline that shows nothing but zeros would pass as well.
  expect(spent).toBeGreaterThan(0);
  await expect.poll(() => readHeadline(phone)).toMatchObject({ spent });

  await phone.getByTestId('period').tap();
  await phone.getByTestId('period-layer').getByRole('button', { name: 'سنة', exact: true }).tap();
  await phone.getByTestId('insights-currency').tap();
  await phone.getByRole('radio', { name: /ليرة/ }).first().tap();
  await phone.getByTestId('layer-close-button').tap();
  await phone.getByRole('radio', { name: 'الخدمة' }).first().tap();
  // Takes the visible texts and the state of the panel's switch together, so that one comparison
  // covers everything that should be remembered.
  const read = () =>
    Promise.all([
      ...['period', 'insights-currency', 'insights-headline'].map((id) => phone.getByTestId(id).innerText()),
      phone.getByRole('radio', { name: 'الخدمة' }).first().getAttribute('aria-checked'),
    ]);
  // Waits for all choices to show before they are taken as the state to compare with: a period
  // that ends in a year of four digits, in any script, and pounds both as the currency and in the
  // headline.
  await expect
    .poll(read)
    .toEqual([
      expect.stringMatching(/\p{Nd}{4}$/u),
      expect.stringContaining('ليرة'),
      expect.stringContaining('ل.س'),
      'true',
    ]);
  const chosen = await read();
  await phone.reload();
  await phone.getByTestId('insights-headline').waitFor();
  await expect.poll(read).toEqual(chosen);
  expect(clinic.faults).toEqual([]);
});

it("shows another clinic's figures once it is chosen, with Latin digits from right to left, too", async () => {
  // On New Year's Day, nothing was paid this year.
  await phone.getByTestId('period').tap();
  await phone.getByTestId('period-layer').getByRole('button', { name: 'الكل', exact: true }).tap();
  await phone.getByTestId('period').getByText('كل الوقت').waitFor();
  // The year's figures stay until those of all time are read, and would then count as another clinic's.
  await phone.reload();
  const before = await readHeadline(phone);
  await phone.getByTestId('profile-button').tap();
  await phone.getByRole('menuitemcheckbox', { name: 'عيادة النور' }).tap();
  // The old clinic's figures may still show for a moment after the choice, hence the polling.
  await expect.poll(() => readHeadline(phone)).not.toEqual(before);
  const share = phone.getByTestId('insights-headline').getByText('من المقبوض');
  // Asks for the direction that the browser really applies to the note, wherever it was set.
  expect(await share.evaluate((note) => getComputedStyle(note).direction)).toBe('rtl');
  expect(clinic.faults).toEqual([]);
});

it('shows no sums to a member who may not read all that they consist of, and no tab without the right', async () => {
  const doctor = await clinic.signIn('doctor', DESKTOP);
  await waitForFirstSync(doctor);
  // Counting doesn't wait, so the first sync must be over for the missing tab to mean anything.
  expect(await doctor.getByTestId('tab-insights').count()).toBe(0);
  // The right to open the tab arrives while the page is open, but it doesn't include the
  // colleagues' transactions and expenses that the sums are made of.
  clinic.setRight('doctor', 'insights.view', 'allow');
  await doctor.getByTestId('tab-insights').click();
  await doctor
    .getByTestId('insights-missing-rights')
    .getByText(/معاملات الزملاء المالية والنفقات العامة للزملاء/)
    .waitFor();
  // A panel that needs no sums still shows. Once it is there, the headline and any dollar amount
  // can be counted as absent.
  await doctor.getByRole('region', { name: 'حالة المعالجات' }).waitFor();
  expect(await doctor.getByTestId('insights-headline').count()).toBe(0);
  expect(await doctor.getByText('US$').count()).toBe(0);
  expect(clinic.faults).toEqual([]);
});
