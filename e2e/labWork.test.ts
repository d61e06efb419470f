/*
 * Follows one piece of lab work through two devices, the owner's and the doctor's, that look at
 * the same treatment. The owner orders it while the server is stopped, and the doctor sees it
 * after the restart and changes its status, which comes back to the owner. The owner's deletion
 * then reaches the doctor. The steps build on each other, so their order can't be changed.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, openClinic } from './support/clinic.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

/** Searches in a picker, and presses an option: a result, or the one that adds what was typed. */
const pick = async (page: Page, picker: string, typed: string, option: string) => {
  await page.getByTestId(picker).click();
  await page.getByTestId(`${picker}-search`).fill(typed);
  await page.getByRole('option', { name: option }).click();
};
/**
 * The form goes away once it has accepted the input, so a refused one makes this wait fail.
 */
const save = async (page: Page) => {
  await page.getByTestId('form-save').click();
  await page.getByTestId('lab-work-form').waitFor({ state: 'detached' });
};

it('orders from a new lab without a network, and follows the work until it is back', async () => {
  const { rows } = clinic.server.services;
  const doctor = clinic.memberOf('doctor');
  // Both pages must begin with no lab work at all, as the text awaited below says, and the
  // treatment has exactly one tooth.
  const treatment = rows
    .find('treatments', { assigned_organization_member_id: doctor.id })
    .find(
      ({ id }) =>
        rows.find('treatment_tooth_associations', { treatment_id: id }).length === 1 &&
        rows.find('lab_work_items', { treatment_id: id }).length === 0,
    );
  const path = `/patients/${treatment?.patient_profile_id}/treatments/${treatment?.id}/lab-work`;
  const [rana, samer] = await Promise.all([clinic.signIn('owner'), clinic.signIn('doctor')]);
  await Promise.all([rana, samer].map((page) => page.goto(path)));
  await Promise.all([rana, samer].map((page) => page.getByText('لا أعمال مخبرية على هذه المعالجة').waitFor()));

  // Stopped only after both pages have loaded the treatment, as they need the server for that.
  await clinic.server.stop();
  await rana.getByTestId('add-lab-work').click();
  await pick(rana, 'lab-work-service', 'تاج إيماكس', 'إضافة خدمة مخبرية باسم "تاج إيماكس"');
  await rana.getByTestId('lab-service-price').fill('45');
  await pick(rana, 'lab', 'مخبر زمرّد', 'إضافة مخبر جديد باسم "مخبر زمرّد"');
  await rana.getByTestId('lab-phone-0').fill('0944 123 456');
  await rana.getByTestId('save-lab').click();
  // The forms lie within each other: the lab is saved first, then the service that names it, and
  // then the work. The price of 45 must reach the work as its cost.
  await rana.getByTestId('save-lab-service').click();
  await expect.poll(() => rana.getByTestId('lab-work-cost').inputValue()).toBe('٤٥');
  await save(rana);
  await clinic.server.restart();

  await samer.getByText('مخبر زمرّد').waitFor();
  await samer.getByTestId('lab-work-status').click();
  await samer.getByRole('option', { name: 'أُرسل إلى المخبر' }).click();
  await rana.getByTestId('lab-work-status').getByText('أُرسل إلى المخبر').waitFor();

  // A doctor may order from labs, but add none.
  await samer.getByTestId('add-lab-work').click();
  await samer.getByTestId('lab-work-service').click();
  // Counting doesn't wait. Once a known option is there, the list is drawn, and a count of 0 means
  // something.
  await samer.getByRole('option', { name: 'تاج إيماكس' }).waitFor();
  expect(await samer.getByRole('option', { name: 'إضافة' }).count()).toBe(0);

  await samer.keyboard.press('Escape');
  await samer.keyboard.press('Escape');
  await rana.getByRole('button', { name: 'تاج إيماكس' }).click();
  await rana.getByRole('button', { name: 'حذف' }).click();
  await rana.getByRole('button', { name: 'حذف العمل المخبري' }).click();
  await samer.getByText('لا أعمال مخبرية على هذه المعالجة').waitFor();

  const [lab] = clinic.server.services.rows.find('labs', { name: 'مخبر زمرّد' });
  // The number was typed as 0944 123 456. It is stored without spaces, and with +963 in place of
  // the first 0.
  expect(lab?.phone_numbers).toBe('["+963944123456"]');
  expect(clinic.faults).toEqual([]);
});
