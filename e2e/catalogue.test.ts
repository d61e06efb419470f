/*
 * Drives a real browser against a clinic server through the pages for services and intake forms.
 * One clinic and two signed-in pages, an owner on a desktop and an assistant on a phone, are
 * shared by all three tests, so prices set in the first test are still there in the second. The
 * tests act through the pages and then read the server's rows directly, polling wherever a change
 * still has to travel from a device to the server.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, openClinic, PHONE } from './support/clinic.ts';
import { waitForAppCache } from './support/waitForAppCache.ts';

let clinic: Clinic;
let rana: Page;
let huda: Page;
beforeAll(async () => {
  clinic = await openClinic();
  for (const action of ['add', 'edit'] as const) clinic.setRight('assistant', `treatment_types.${action}`, 'allow');
  [rana, huda] = await Promise.all([clinic.signIn('owner', DESKTOP), clinic.signIn('assistant', PHONE)]);
});
afterAll(() => clinic.close());

/**
 * Returns only once the form has left the page, so a caller may measure the list or open the next
 * service straight away.
 */
const price = async (page: Page, serviceId: string, amount: string) => {
  await page.getByTestId(`edit-service-${serviceId}`).click();
  await page.getByTestId('service-price').fill(amount);
  await page.getByTestId('save-service').click();
  await page.getByTestId('service-form').waitFor({ state: 'detached' });
};
/**
 * Reads from the server, not from a device: an empty result means that this clinic has set no
 * price of its own, or that none has arrived yet.
 */
const pricesOf = (treatment_type_id: string) =>
  clinic.server.services.rows.find('treatment_type_organization_customizations', {
    treatment_type_id,
    organization_id: clinic.memberOf('doctor').organization_id,
  });

it('raises price after price without losing the place, and offers the new ones on another device', async () => {
  await rana.goto('/settings/services');
  const buttons = rana.locator('[data-testid^=edit-service-]');
  await buttons.first().waitFor();
  // Away from the top of the list, a jump back to its start would change the measured places.
  await buttons.nth(9).scrollIntoViewIfNeeded();
  // The prefix `edit-service-` is 13 characters long, so the slice leaves the bare id.
  const names = () => buttons.evaluateAll((all) => all.map(({ dataset }) => dataset.testid?.slice(13) ?? ''));
  const ids = (await names()).slice(5, 8);
  // Whole pixels keep tiny differences in layout from failing the comparison. A row without a box
  // counts as 0.
  const places = () =>
    Promise.all(ids.map(async (id) => Math.round((await rana.getByTestId(`service-${id}`).boundingBox())?.y ?? 0)));
  const before = await places();
  for (const [index, id] of ids.entries()) {
    // Types 1,250, then 1,251, then 1,252. The comma has to be read as a thousands separator: the
    // first service is expected to cost 1250 on the server.
    await price(rana, id, `1,25${index}`);
    expect(await places()).toEqual(before);
  }
  const [first = ''] = ids;
  await expect.poll(() => pricesOf(first)[0]?.amount).toBe(1250);

  const samer = await clinic.signIn('doctor', PHONE);
  const { organization_id } = clinic.memberOf('doctor');
  const patientId = clinic.add('patient_profiles', { organization_id, first_name: 'زينة' });
  await samer.goto(`/patients/${patientId}`);
  await samer.getByTestId('add-first-treatment').click();
  await samer.getByTestId('treatment-service').click();
  await samer.getByTestId(`treatment-service-option-${first}`).click();
  // The same 1250 in Arabic digits. The pattern allows one character or none as the separator
  // after the first digit.
  await expect.poll(() => samer.getByTestId('treatment-amount').inputValue()).toMatch(/^١.?٢٥٠$/);
  expect(clinic.faults).toEqual([]);
});

it('keeps one price of a shared service that two devices priced without a network', async () => {
  const { rows } = clinic.server.services;
  const clinicId = clinic.memberOf('doctor').organization_id ?? '';
  clinic.write('organizations', clinicId, { ...rows.read('organizations', clinicId), show_public_treatment_types: 1 });
  const names = rows.find('treatment_types_translations', {});
  // Picks a service for which the clinic has no price row yet, so that each device has to create
  // one instead of changing a row both already know.
  const shared = names.find(({ treatment_type_id: id }) => id && pricesOf(id).length === 0);
  const id = shared?.treatment_type_id ?? '';
  const devices = [rana, huda];
  for (const page of devices) {
    await page.goto('/settings/services');
    await waitForAppCache(page);
    await page.getByTestId('service-search').fill(shared?.name ?? '');
    await page.getByTestId(`service-${id}`).waitFor();
  }
  // Both pages already show the service. From here on neither device can learn of the other's
  // price before it has saved its own.
  await clinic.server.stop();
  for (const [index, page] of devices.entries()) {
    // Gives 12.5 on the first device and 22.5 on the second, each typed as a Latin digit followed
    // by Arabic ones.
    await price(page, id, `${index + 1}٢٫٥`);
  }
  await clinic.server.restart();
  const amounts = () => Promise.all(devices.map((page) => page.getByTestId(`service-${id}`).textContent()));
  // Only agreement is asked for: either price may win, as long as both devices show the same text.
  await expect.poll(async () => new Set(await amounts()).size).toBe(1);
  // The two rows made apart must end as one on the server, too.
  await expect.poll(() => pricesOf(id).length).toBe(1);
  expect(clinic.faults).toEqual([]);
});

it('corrects the template of a form, and leaves what was filled in before as it was', async () => {
  const { rows } = clinic.server.services;
  const { organization_id } = clinic.memberOf('doctor');
  const [template] = rows.find('form_templates', { organization_id, type: 'patient' });
  // A function, because the rows are read again after the template was saved.
  const versions = () => rows.find('form_template_versions', { form_template_id: template?.id ?? '' });
  const [filled] = rows.find('filled_forms', { form_template_version_id: versions()[0]?.id ?? '' });
  await rana.goto('/settings/intake-forms');
  await rana.getByTestId(`template-${template?.id}`).click();
  await rana.getByTestId('edit-question-q-allergy').click();
  await rana.getByTestId('question-text').fill('هل تتحسّس من شيء؟');
  await rana.getByTestId('save-template').click();
  // Saving adds a second version beside the first. The form filled in earlier points to the first
  // one, which is why it still shows the old question below.
  await expect.poll(() => versions().length).toBe(2);
  await rana.goto(`/patients/${filled?.patient_profile_id}/documents?filledFormId=${filled?.id}`);
  await rana.getByText('هل لديك حسّاسية من دواء؟').waitFor();
  expect(clinic.faults).toEqual([]);
});
