/*
 * Follows the steps of one service from the screen to the database: they are dragged into another
 * order, extended by suggestions, saved while the server is stopped, and expected in its tables
 * after the restart. One list of names is compared with the dialog before and after saving, and
 * finally with the stored rows.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, openClinic } from './support/clinic.ts';
import { middleOf } from './support/middleOf.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

const handles = (page: Page) => page.getByTestId('service-steps').getByTestId(/^handle-/);
/**
 * Reads the order from the labels of the handles: "ترتيب: تجربة" gives "تجربة".
 */
const stepsOn = (page: Page) =>
  handles(page).evaluateAll((all) => all.map((handle) => handle.getAttribute('aria-label')?.replace('ترتيب: ', '')));

it("puts a service's steps in order and adds suggested ones, and stores that once there is a network", async () => {
  const page = await clinic.signIn('owner', DESKTOP);
  const flags = { enable_treatment_steps: true, enable_ai_suggestions_in_treatment_steps: true };
  // Written before the next goto, so that the page loaded there finds the flags in place.
  await page.evaluate((value) => localStorage.setItem('device/devFeatureFlags', value), JSON.stringify(flags));
  await page.goto('/settings/services');
  await page.getByTestId('service-search').fill('تاج زيركون');
  const open = page.getByTestId(/^service-steps-/);
  await expect.poll(() => open.count()).toBe(1);
  await open.click();
  await expect.poll(() => stepsOn(page)).toEqual(['تحضير وطبعة', 'تجربة', 'تثبيت']);

  const start = await middleOf(handles(page).last());
  const end = await middleOf(handles(page).first());
  await page.mouse.move(start.x, start.y);
  await page.mouse.down();
  // Moves straight up in ten small steps, because a single jump may not register as a drag. The
  // third step, تثبيت, becomes the first.
  await page.mouse.move(start.x, end.y, { steps: 10 });
  await page.mouse.up();
  const ordered = ['تثبيت', 'تحضير وطبعة', 'تجربة'];
  await expect.poll(() => stepsOn(page)).toEqual(ordered);

  await page.getByTestId('suggest-steps').click();
  const all = [...ordered, 'تحضير السن وأخذ الطبعة', 'تجربة التاج', 'تثبيت التاج'];
  await expect.poll(() => stepsOn(page)).toEqual(all);

  // With the server down, saving must still close the dialog, and reopening it must show the new
  // list.
  await clinic.server.stop();
  await page.getByTestId('save-steps').click();
  await page.getByTestId('service-steps').waitFor({ state: 'detached' });
  await open.click();
  await expect.poll(() => stepsOn(page)).toEqual(all);

  await clinic.server.restart();
  const { rows } = clinic.server.services;
  // Finds the service through one of its suggested steps, then reads all steps of that service.
  // Number() sorts by value, so 10 follows 9.
  const stored = () => {
    const [suggested] = rows.find('treatment_type_steps', { name: 'تجربة التاج' });
    const column = 'treatment_type_organization_customizations_id';
    return rows
      .find('treatment_type_steps', { [column]: suggested?.[column] ?? '' })
      .sort((one, other) => Number(one.sort_order) - Number(other.sort_order))
      .map(({ name }) => name);
  };
  await expect.poll(stored).toEqual(all);
  expect(clinic.faults).toEqual([]);
});
