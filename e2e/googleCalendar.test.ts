/*
 * Links a Google account to the owner's calendar, then reconnects, hides, shares and unlinks it,
 * while the assistant's page shows what a colleague sees of this. Both pages are opened once and
 * stay signed in. The single test is one chain: each step needs the state that the step before it
 * left.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, openClinic } from './support/clinic.ts';
import { showWeeks } from './support/showWeeks.ts';
import { waitForFirstSync } from './support/waitForFirstSync.ts';

let clinic: Clinic;
let rana: Page;
let huda: Page;
beforeAll(async () => {
  clinic = await openClinic();
  // `Promise.all` keeps the order of its list, so the owner's page is `rana` and the assistant's
  // is `huda`, whichever is ready first.
  [rana, huda] = await Promise.all([clinic.signIn('owner', DESKTOP), clinic.signIn('assistant', DESKTOP)]);
  // The events may lie on any day of the week.
  const { user_id, organization_id } = clinic.memberOf('assistant');
  // Both are members of one clinic, so the organization read from the assistant's membership
  // serves for the owner too.
  await showWeeks(rana, { user_id: clinic.memberOf('owner').user_id, organization_id });
  await showWeeks(huda, { user_id, organization_id });
});
afterAll(() => clinic.close());

const LESSON = 'دورة اللغة الألمانية';
/** Agrees on the page that stands in for Google's, which leads back to the calendar and its linked calendars. */
const consent = async (page: Page, account: string) => {
  await page.getByRole('button', { name: account }).click();
  await page.getByTestId('external-calendars').waitFor();
  // Compares the path alone, so parameters that the way back may have added don't matter.
  expect(new URL(page.url()).pathname).toBe('/appointments');
};
/**
 * The options exist once their menu is open, so it is clicked first. `sharing` leads to the test
 * id `external-calendars-options-sharing`.
 */
const choose = async (page: Page, option: string) => {
  await page.getByTestId('external-calendars-options').click();
  await page.getByTestId(`external-calendars-options-${option}`).click();
};

it('shows the calendars of a Google account beside the clinic’s, shares and unlinks them', async () => {
  await Promise.all([rana, huda].map(waitForFirstSync));
  await rana.goto('/appointments');
  await rana.getByTestId('appointment-filters-button').click();
  await rana.getByTestId('connect-google-calendar').click();
  await consent(rana, 'yousef@gmail.test');
  // After the first consent the page still offers to reconnect. The second consent has to make
  // that offer go away.
  await rana.getByTestId('external-calendars-reconnect').click();
  await rana.getByRole('button', { name: 'إعادة الاتصال' }).click();
  await consent(rana, 'yousef@gmail.test');
  await rana.getByText('تم ربط تقويم Google بنجاح').waitFor();
  await rana.getByTestId('external-calendars-reconnect').waitFor({ state: 'detached' });

  // A locator searches anew each time it is used, so these two stay valid while the lesson goes
  // and comes back.
  const lesson = rana.getByText(LESSON).first();
  const calendar = rana.getByTestId('external-calendars').getByRole('checkbox', { name: 'يوسف القباني' });
  await lesson.waitFor();
  // The calendar starts out shown: the first click hides its lesson, and the second brings it
  // back.
  await calendar.click();
  await lesson.waitFor({ state: 'detached' });
  await calendar.click();
  await lesson.waitFor();

  const owner = `member-calendar-${clinic.memberOf('owner').user_id}`;
  await huda.goto('/appointments');
  await huda.getByTestId('appointment-filters-button').click();
  await huda.getByTestId('external-calendars').waitFor();
  // Counted after the list of calendars has appeared. Before that, zero would prove nothing.
  expect(await huda.getByTestId(owner).count()).toBe(0);
  await choose(rana, 'sharing');
  const sharing = rana.getByTestId('calendar-sharing');
  await sharing.getByRole('checkbox', { name: 'يوسف القباني' }).click();
  await sharing.getByTestId('form-save').click();
  // The assistant's page isn't loaded again, so the shared calendar has to arrive there by itself.
  await huda.getByTestId(owner).waitFor();
  // Sharing puts the calendar on her list, but doesn't yet place its events among her
  // appointments.
  expect(await huda.getByText(LESSON).count()).toBe(0);

  await choose(rana, 'disconnect');
  await rana.getByRole('button', { name: 'فصل الارتباط بتقويم Google' }).click();
  await lesson.waitFor({ state: 'detached' });
  // Unlinking takes the calendar from the colleague as well, again without loading her page.
  await huda.getByTestId(owner).waitFor({ state: 'detached' });
  await rana.getByTestId('connect-google-calendar').waitFor();
  expect(clinic.faults).toEqual([]);
});
