/*
 * Books an appointment by dragging in the calendar, moves it by an hour, and finds it again after
 * a reload. The same steps run with a mouse on a desktop and with a finger on a phone. The page
 * does the work, and the start stored on the server tells whether the drag moved it by the right
 * amount.
 */
import { HOUR_MS } from '@quorvelane/domain/durations';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, openClinic, PHONE } from './support/clinic.ts';
import { dateText } from './support/dateText.ts';
import { fingerOn } from './support/fingerOn.ts';
import { middleOf } from './support/middleOf.ts';
import { waitForAppCache } from './support/waitForAppCache.ts';
import { waitForFirstSync } from './support/waitForFirstSync.ts';

/** The height of an hour at the usual zoom, in points. */
const HOUR = 100;

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

/** Ten weeks ahead, the demonstration has no appointments. */
const later = new Date();
later.setDate(later.getDate() + 70);
const date = dateText(later);

/**
 * Finds a block by the patient's name in its label, and passes over copies inside anything hidden
 * from screen readers.
 */
const blockOf = (page: Page, name: string) =>
  page.getByTestId('calendar').locator(`[data-block][aria-label*="${name}"]:not([aria-hidden=true] *)`);

// Both runs book on the same day in the same clinic, so each has a patient's name of its own.
it.each([
  ['desktop', DESKTOP, 'ياقوتة'],
  ['phone', PHONE, 'فيروزة'],
] as const)('books in empty time, moves the appointment and finds it again: %s', async (_, device, name) => {
  // The owner has two clinics; the doctor works in the one that opens.
  const { organization_id } = clinic.memberOf('doctor');
  const now = new Date().toISOString();
  const id = clinic.add('patient_profiles', { organization_id, first_name: name, created_at: now, updated_at: now });
  const page = await clinic.signIn('owner', device);
  await Promise.all([waitForFirstSync(page), waitForAppCache(page)]);
  await page.getByTestId('tab-appointments').click();
  await page.getByTestId('calendar').waitFor();
  // The press shows that the page's own button changes the address. The test then goes to a day
  // that is known to be empty.
  await page.getByRole('button', { name: 'التالي' }).click();
  await expect.poll(() => page.url()).toContain('custom=');
  await page.goto(`/appointments?day=${date}`);
  const grid = page.getByTestId('calendar');
  await grid.waitFor();

  const isTouch = device === PHONE;
  const finger = await fingerOn(page);
  // The mouse covers the whole distance in five steps, while the touch helper is given a tenth of
  // it: 10 for an hour of 100.
  const drag = async (from: { x: number; y: number }, down: number) => {
    if (isTouch) return finger(from, 0, down / 10, 500);
    await page.mouse.move(from.x, from.y);
    await page.mouse.down();
    await page.mouse.move(from.x, from.y + down, { steps: 5 });
    await page.mouse.up();
  };
  // A drag over empty time marks an hour there, and the button to book appears.
  await drag(await middleOf(grid), HOUR);
  await page.getByTestId('create-appointment').click();
  await page.getByTestId('appointment-patient').click();
  await page.getByTestId('appointment-patient-search').fill(name);
  await page.getByTestId(`appointment-patient-option-${id}`).click();
  await page.getByTestId('form-save').click();
  await page.getByTestId('appointment-form').waitFor({ state: 'detached' });

  const stored = () => clinic.server.services.rows.find('patient_appointments', { patient_profile_id: id })[0];
  await expect.poll(stored).toBeTruthy();
  // Without a row this is NaN, so `before` is read only once the row is there.
  const startsAt = () => Date.parse(stored()?.starts_at ?? '');
  const before = startsAt();
  const block = blockOf(page, name);
  await block.waitFor();
  if (isTouch) {
    // By touch, the block is first pressed in place, and then moved by its handle. With the mouse,
    // the block itself is dragged.
    await finger(await middleOf(block), 0, 0, 500);
    await finger(await middleOf(grid.getByTestId('block-drag-handle')), 0, HOUR / 10);
  } else {
    await drag(await middleOf(block), HOUR);
  }
  // 100 points down must be exactly one hour later.
  await expect.poll(startsAt).toBe(before + HOUR_MS);

  await page.reload();
  // The locator searches anew each time, so it finds the block that was drawn after the reload.
  await block.waitFor();
  expect(clinic.faults).toEqual([]);
});
