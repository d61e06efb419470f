/*
 * Checks how the clinic's number and hour settings travel: between pages of one browser, to
 * colleagues, between two devices that were offline, and from one clinic to another. The owner's
 * page and one booked visit are shared by the tests. What one test chooses is still in force in
 * the next, so they depend on running in the order written.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, openClinic, PHONE } from './support/clinic.ts';
import { dateText } from './support/dateText.ts';

/** A Sunday after all that the demonstration plans. */
const sunday = new Date();
// getDay() is 0 on a Sunday, which adds 70 days; on a Wednesday it is 3 and adds 67. Both land on
// a Sunday.
sunday.setDate(sunday.getDate() + 70 - sunday.getDay());
/**
 * Copies the date first, because setHours changes the object it is called on and `sunday` is used
 * again for the address.
 */
const at = (hour: number) => new Date(new Date(sunday).setHours(hour, 0, 0, 0)).toISOString();

let clinic: Clinic;
let rana: Page;
let visit: string;
beforeAll(async () => {
  clinic = await openClinic();
  const now = new Date().toISOString();
  // The owner has two clinics; the assistant works in the one that opens.
  const { organization_id } = clinic.memberOf('assistant');
  const patient = { organization_id, first_name: 'نوّار', created_at: now, updated_at: now };
  visit = clinic.book(clinic.add('patient_profiles', patient), at(15), at(16));
  rana = await clinic.signIn('owner', DESKTOP);
});
afterAll(() => clinic.close());

const openSettings = async (page: Page) => {
  await page.goto('/settings/application');
  await page.getByTestId('tooth-numbering-example').waitFor();
};
/**
 * Returns the test ids of the checked radios in page order, so the numbering system comes before
 * the hour cycle in all comparisons. Other radios on the page are filtered out.
 */
const chosen = (page: Page) =>
  page
    .getByRole('radio', { checked: true })
    .evaluateAll((radios) => radios.map((radio) => radio.getAttribute('data-testid')))
    .then((ids) => ids.filter((id) => /^(numbering-system|hour-cycle)/.test(id ?? '')));

/**
 * Hands back a function instead of the label, so that a poll reads the block afresh each time. The
 * selector passes over copies of the block that lie inside something hidden from screen readers.
 */
const openVisit = async (page: Page) => {
  await page.goto(`/appointments?custom=${dateText(sunday)}`);
  const block = page.getByTestId('calendar').locator(`[data-block="${visit}"]:not([aria-hidden=true] *)`);
  await block.waitFor();
  return () => block.getAttribute('aria-label');
};

it('changes times and digits on every open screen at once, and for colleagues when the network is back', async () => {
  const huda = await clinic.signIn('assistant', PHONE);
  const settings = await rana.context().newPage();
  await openSettings(settings);
  const [own, colleagues] = [await openVisit(rana), await openVisit(huda)];
  for (const read of [own, colleagues]) await expect.poll(read).toContain('٣:٠٠');

  // With the server gone, the owner's other page can learn of the change only within the browser,
  // and the assistant can't learn of it yet.
  await clinic.server.stop();
  await settings.getByTestId('hour-cycle-h24').click();
  await settings.getByTestId('numbering-system-latn').click();
  await expect.poll(own).toContain('15:00');
  await expect.poll(() => chosen(settings)).toEqual(['numbering-system-latn', 'hour-cycle-h24']);
  // Still the old time, 3:00 in Arabic digits, since her device hasn't heard from the server. It
  // turns into 15:00 only after the restart below.
  expect(await colleagues()).toContain('٣:٠٠');

  await clinic.server.restart();
  await expect.poll(colleagues).toContain('15:00');
  await settings.close();
  expect(clinic.faults).toEqual([]);
});

it('keeps what two devices choose at the same time', async () => {
  const tablet = await clinic.signIn('owner');
  const devices = [rana, tablet];
  await Promise.all(devices.map(openSettings));
  await clinic.server.stop();
  // Both start from latn and h24, left by the test before. One device changes only the hour cycle
  // and the other only the digits, so each shows its own half until the server is back. Afterwards
  // both must show arab with follow_locale: neither choice may overwrite the other.
  await rana.getByTestId('hour-cycle-follow_locale').click();
  await tablet.getByTestId('numbering-system-arab').click();
  await expect.poll(() => chosen(rana)).toEqual(['numbering-system-latn', 'hour-cycle-follow_locale']);
  await expect.poll(() => chosen(tablet)).toEqual(['numbering-system-arab', 'hour-cycle-h24']);

  await clinic.server.restart();
  for (const device of devices) {
    await expect.poll(() => chosen(device)).toEqual(['numbering-system-arab', 'hour-cycle-follow_locale']);
  }
  expect(clinic.faults).toEqual([]);
});

it('shows an assistant what the clinic has chosen, and why she can’t change it', async () => {
  const huda = await clinic.signIn('assistant');
  await openSettings(huda);
  await huda.getByTestId('clinic-preferences-refusal').getByText('صلاحية').waitFor();
  const before = await chosen(huda);
  expect(before).toHaveLength(2);
  // Forced, because Playwright would otherwise wait for the control to become enabled; the click
  // has to be tried for the test to show that it changes nothing.
  await huda.getByTestId('hour-cycle-h12').click({ force: true });
  await huda.getByTestId('numbering-system-latn').click({ force: true });
  expect(await chosen(huda)).toEqual(before);
  expect(clinic.faults).toEqual([]);
});

it('follows the colour and preferences of whichever clinic is open', async () => {
  const colorOf = () =>
    rana.evaluate(() => getComputedStyle(document.documentElement).getPropertyValue('--color-primary-600'));
  const color = await colorOf();
  await rana.goto('/patients');
  await rana.getByTestId('profile-button').click();
  await rana.getByRole('menuitemcheckbox', { name: 'عيادة النور' }).click();
  // The colour is a CSS variable on the root element, so its change also tells that the other
  // clinic is now open.
  await expect.poll(colorOf).not.toBe(color);
  await openSettings(rana);
  // The clinic left behind stands at arab and follow_locale since the second test, so these values
  // can't have been carried over from it.
  expect(await chosen(rana)).toEqual(['numbering-system-latn', 'hour-cycle-h24']);
  expect(clinic.faults).toEqual([]);
});
