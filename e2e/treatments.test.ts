/*
 * Drives the treatment form in browser pages and compares what it saves with the rows the server
 * holds. One clinic is opened for all the tests and closed after them, so rows, rights and
 * recorded faults carry over from one test to the next. The helpers take the page they act on,
 * which lets two people work on the same treatment side by side. A closed form says nothing about
 * the server yet, so the tests poll its rows or wait for the other page to change. Each test ends
 * by demanding that the clinic recorded no faults.
 */
import { randomUUID } from 'node:crypto';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, openClinic, PHONE } from './support/clinic.ts';
import { dataSystemOf } from './support/dataSystemOf.ts';
import { findInDatabase } from './support/findInDatabase.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

/**
 * Used both as the text of the option in the form and as the key for finding the row in
 * treatment_types, so it must match the clinic's service letter for letter.
 */
const FILLING = 'حشوة تجميلية كمبوزيت';

/**
 * Typing narrows the list, and the exact match then keeps a longer name that contains the same
 * words from being picked instead.
 */
const choose = async (page: Page, field: 'service' | 'doctor', name: string) => {
  await page.getByTestId(`treatment-${field}`).click();
  await page.getByTestId(`treatment-${field}-search`).fill(name);
  await page.getByRole('option', { name, exact: true }).click();
};
/**
 * A press toggles: a tooth that is already chosen is taken out again. With 36 and 37 chosen,
 * pressing 36 and 38 leaves 37 and 38.
 */
const pressTeeth = async (page: Page, ...teeth: number[]) => {
  await page.getByTestId('teeth-field').click();
  for (const tooth of teeth) await page.getByTestId(`tooth-Tooth${tooth}`).click();
  await page.getByTestId('teeth-save').click();
};
/**
 * The final wait looks for the label inside the form, which shows that the choice has arrived
 * there and not just in the list.
 */
const addLabel = async (page: Page, label: string) => {
  await page.getByTestId('treatment-labels').click();
  await page.getByTestId('treatment-labels-search').fill(label);
  await page.getByRole('option', { name: label }).click();
  await page.getByTestId('treatment-form').getByText(label).waitFor();
};
const edit = async (page: Page, service: string) => {
  // The prefix also matches the menu button of a row, so the link inside is what singles out the
  // row. The button lies beside the row, hence the step up to the parent.
  const row = page.locator('[data-testid^="treatment-row-"]', { has: page.getByRole('link', { name: service }) });
  await row.locator('..').getByTestId('treatment-row-menu').click();
  await page.getByRole('menuitem', { name: 'تعديل المعالجة' }).click();
  await page.getByTestId('treatment-form').waitFor();
};
/**
 * A form that stays open makes this time out, so callers can rely on the save having gone through
 * on the device.
 */
const save = async (page: Page) => {
  await page.getByTestId('form-save').click();
  await page.getByTestId('treatment-form').waitFor({ state: 'detached' });
};

it('records a treatment without a network, and lets a colleague edit it at the same time', async () => {
  const { id: doctorId, organization_id } = clinic.memberOf('doctor');
  const patientId = randomUUID();
  const since = new Date().toISOString();
  const patient = { organization_id, first_name: 'زمرّدة', created_at: since, updated_at: since };
  clinic.write('patient_profiles', patientId, patient);
  const [rana, samer] = await Promise.all([clinic.signIn('owner', PHONE), clinic.signIn('doctor')]);
  // Both pages must have loaded before the server stops, and the wait on the next line makes sure
  // of it for the page that works offline.
  await Promise.all([rana, samer].map((page) => page.goto(`/patients/${patientId}`)));
  await rana.getByTestId('add-first-treatment').waitFor();

  await clinic.server.stop();
  await rana.getByTestId('add-first-treatment').click();
  await choose(rana, 'service', FILLING);
  await pressTeeth(rana, 36, 37);
  // Waits for the suggested price of 60 before typing 57, so that a suggestion arriving late can't
  // replace what was typed.
  await expect.poll(() => rana.getByTestId('treatment-amount').inputValue()).toBe('٦٠');
  await rana.getByTestId('treatment-amount').fill('٥٧');
  await addLabel(rana, 'حالة نادرة');
  await choose(rana, 'doctor', 'سامر عيد');
  await rana.getByTestId('treatment-profit-share').click();
  await save(rana);
  // The server is still stopped here, so the teeth in the list can only come from the device's own
  // data.
  await rana.getByText('٣٦ و٣٧').waitFor();
  await clinic.server.restart();

  // Both forms are open before either is saved, so both start from teeth 36 and 37 and the edits
  // really overlap.
  for (const page of [rana, samer]) await edit(page, FILLING);
  await samer.getByTestId('treatment-notes').fill('لون A2');
  await pressTeeth(samer, 35);
  await addLabel(samer, 'ضمان');
  await samer.keyboard.press('Escape');
  await save(samer);
  // Samer's changes arrive while Rana's form is still open.
  await rana.getByText('٣٥').first().waitFor();
  await rana.getByTestId('treatment-amount').fill('٤٥');
  // Takes out 36 and adds 38, while 35 has come from Samer: 36 and 37, plus 35, minus 36, plus 38
  // gives the 35, 37 and 38 expected below.
  await pressTeeth(rana, 36, 38);
  await addLabel(rana, 'استعجال');
  await rana.keyboard.press('Escape');
  await save(rana);

  const { rows } = clinic.server.services;
  const find = () => rows.find('treatments', { patient_profile_id: patientId })[0];
  // The amount is Rana's and the notes are Samer's, so neither save may overwrite the other's
  // field. Teeth and labels are read once afterwards, without polling, which relies on them having
  // arrived by the time this row matches.
  await expect.poll(find).toMatchObject({
    amount: 45,
    currency: 'USD',
    notes: 'لون A2',
    assigned_organization_member_id: doctorId,
    assigned_organization_member_profit_share: 0.5,
  });
  const ofTreatment = { treatment_id: find()?.id ?? '' };
  const teeth = rows.find('treatment_tooth_associations', ofTreatment).map(({ tooth_id }) => tooth_id);
  expect(teeth.sort()).toEqual(['Tooth35', 'Tooth37', 'Tooth38']);
  // An association holds just the id of its label, so the text is looked up. One label comes from
  // the first save and one from each of the two edits.
  const labels = rows
    .find('treatment_label_associations', ofTreatment)
    .map(({ treatment_label_id: id }) => rows.read('treatment_labels', id ?? '')?.label);
  expect(labels.sort()).toEqual(['استعجال', 'حالة نادرة', 'ضمان']);

  // The button's name contains the status, so finding the new name on Rana's page proves that
  // Samer's change got there.
  await samer.getByRole('button', { name: 'حالة المعالجة: جارية' }).click();
  await samer.getByRole('option', { name: 'منتهية' }).click();
  await rana.getByRole('button', { name: 'حالة المعالجة: منتهية' }).waitFor();
  expect(clinic.faults).toEqual([]);
});

it('lets an assistant edit a treatment whose price never reaches their device', async () => {
  const { rows } = clinic.server.services;
  // Picks a treatment whose patient isn't archived. A patient that can't be found gives undefined
  // instead of null and is passed over as well.
  const treatment = rows
    .find('treatments', { assigned_organization_member_id: clinic.memberOf('doctor').id })
    .find(({ patient_profile_id: id }) => rows.read('patient_profiles', id ?? '')?.archived_at === null);
  if (!treatment) throw new Error('The doctor treats nobody');
  const { id } = treatment;
  const [filling] = rows.find('treatment_types', { name: FILLING });
  // Digits this unusual won't turn up by chance, so finding them on the device would mean that the
  // price got there.
  const price = { amount: 31415926, currency: 'USD', assigned_organization_member_profit_share: 0.2718281828 };
  clinic.write('treatments', id, { ...treatment, ...price, treatment_type_id: filling?.id });

  const huda = await clinic.signIn('assistant');
  await huda.goto(`/patients/${treatment.patient_profile_id}`);
  const shown = huda.getByTestId(`treatment-row-${id}`);
  await shown.waitFor();
  // Counting doesn't wait, so the row has to be shown first. Without the right to edit, it offers
  // no button at all.
  expect(await shown.getByRole('button').count()).toBe(0);
  // The right is given while the page is open, and the click below waits for the menu to appear
  // without a reload.
  clinic.setRight('assistant', 'non_own_treatments.edit', 'allow');
  await shown.locator('..').getByTestId('treatment-row-menu').click();
  await huda.getByRole('menuitem', { name: 'تعديل المعالجة' }).click();
  const form = huda.getByTestId('treatment-form');
  await form.waitFor();
  // The text is taken before and after another service is chosen, since that choice could be what
  // brings a price into the form.
  const text = `${await shown.textContent()} ${await form.textContent()}`;
  await choose(huda, 'service', 'معالجة لبّية');
  // The dot between the digits matches whichever thousands separator is used, so 31415926 is also
  // found when it is written in groups of three.
  expect(`${text} ${await form.textContent()}`).not.toMatch(/المبلغ|العملة|نسبة|US\$|دولار|مدفوع|٣١.٤١٥/);
  await save(huda);
  await expect.poll(() => rows.read('treatments', id)?.treatment_type_id).not.toBe(filling?.id);
  // The form couldn't show the price, and saving must not have emptied or changed it on the server
  // either.
  expect(rows.read('treatments', id)).toMatchObject(price);

  const system = await dataSystemOf(huda);
  // An empty search proves nothing until the device has received all its data.
  await expect.poll(() => system.evaluate(({ currentStatus }) => currentStatus.isFirstSyncCompleted)).toBe(true);
  expect(await findInDatabase(system, ['31415926', '2718281828'])).toEqual([]);
  // The coalesce is null only if all three columns are, so 0 means that no treatment on the device
  // has an amount, a currency or a share. The second count shows that the price list itself does
  // arrive, so the zero isn't due to missing prices everywhere.
  const stored = await system.evaluate(({ powersync }) =>
    powersync.getAll(`select
      (select count(coalesce(amount, currency, assigned_organization_member_profit_share)) from treatments) as priced,
      (select count(amount) > 0 from treatment_type_organization_customizations) as hasPriceList`),
  );
  expect(stored).toEqual([{ priced: 0, hasPriceList: 1 }]);
  expect(clinic.faults).toEqual([]);
});

it('adds a missing service from the form of a treatment, which takes over its price', async () => {
  const rana = await clinic.signIn('owner', PHONE);
  // Tells which field has the focus by its test id, to check where the focus goes when a layer
  // closes.
  const focused = () => rana.evaluate(() => document.activeElement?.getAttribute('data-testid'));
  await rana.getByTestId('patients').getByRole('link').first().click();
  await rana.getByTestId('add-treatment-button').click();
  await rana.getByTestId('treatment-service').click();
  await rana.getByRole('option', { name: FILLING }).waitFor();
  // However many services there are, the entry below them is in sight.
  const isAddingInSight = () =>
    rana.getByRole('option', { name: 'إضافة خدمة جديدة...' }).evaluate((row) => {
      // Asks what is drawn at the middle of the entry: a row at y 600 that is 40 high is probed at
      // 620. If something covers it, or it lies outside the window, the answer isn't part of the
      // row.
      const { x, y, width, height } = row.getBoundingClientRect();
      return row.contains(document.elementFromPoint(x + width / 2, y + height / 2));
    });
  await expect.poll(isAddingInSight).toBe(true);
  const listHeight = () => rana.getByRole('dialog', { name: 'الخدمة' }).evaluate((sheet) => sheet.clientHeight);
  const wholeHeight = await listHeight();
  await rana.getByTestId('treatment-service-search').fill('تلبيسة ذهب');
  const addService = rana.getByRole('option', { name: 'إضافة خدمة جديدة باسم "تلبيسة ذهب"' });
  await addService.waitFor();
  // The field that is typed in stays where it was, however little is found.
  expect(await listHeight()).toBe(wholeHeight);
  await addService.click();
  await rana.getByTestId('service-price').fill('٣٠٠');
  await rana.getByTestId('service-category').click();
  await rana.getByRole('option', { name: 'إضافة فئة جديدة...' }).click();
  await rana.getByTestId('category-name').waitFor();
  // The phone's back button closes what lies on top, and no more.
  await rana.goBack({ timeout: 1000 }).catch(() => null);
  await rana.getByTestId('category-name').waitFor({ state: 'detached' });
  // Only the category form has closed: the focus is back on the field of the service form that
  // opened it.
  await expect.poll(focused).toBe('service-category');

  await rana.getByTestId('save-service').click();
  await rana.getByTestId('service-form').waitFor({ state: 'detached' });
  await expect.poll(focused).toBe('treatment-service');
  // The new service is chosen in the treatment without another press, and its price of 300 comes
  // along.
  await expect.poll(() => rana.getByTestId('treatment-amount').inputValue()).toBe('٣٠٠');
  await rana.getByTestId('form-save').click();
  await rana.getByTestId('treatment-form').waitFor({ state: 'detached' });
  await rana.getByRole('link', { name: 'تلبيسة ذهب' }).waitFor();
  expect(clinic.faults).toEqual([]);
});
