/*
 * Keeps two tabs of one device open while a newer build is published, and follows how they learn
 * of it, put it off and finally switch. The tests depend on their order: the first publishes the
 * second build, the next saves a patient that later ones look for, and only then does one tab move
 * to the newer build. The tabs, the clinic and the count of hours away are shared by all of them.
 * What the server demands is set directly in its store, and a tab notices when it is made to check
 * again.
 */
import { HOUR_MS } from '@quorvelane/domain/durations';
import type { Locator, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { capabilityLevelsOf } from '../apps/server/src/updates/capabilityLevels.ts';
import { type Clinic, DESKTOP, openClinic, signInOn, signOutOn } from './support/clinic.ts';
import { openBuilds } from './support/openBuilds.ts';
import { openTab } from './support/openTab.ts';
import { waitForAppCache } from './support/waitForAppCache.ts';

const builds = openBuilds();
let clinic: Clinic;
let rana: Page;
let other: Page;
beforeAll(async () => {
  // Has to be published before the clinic opens, since the clinic gets the folder of the builds to
  // serve.
  builds.publish({ buildId: 'first', capabilities: [] });
  clinic = await openClinic(undefined, builds.webRoot);
  rana = await clinic.signIn('owner', DESKTOP);
  other = await openTab(rana);
  await waitForAppCache(rana);
});
afterAll(async () => {
  await clinic.close();
  builds.close();
});

/**
 * Reads the id from the page itself, so it tells which build a tab is running, not which is the
 * newest.
 */
const buildOf = (page: Page) => page.locator('meta[name="quorvelane-build"]').getAttribute('content');

/**
 * Is never set back, so each return lies later than the one before, also across tests. The third
 * try of all is 12 hours ahead of the real clock.
 */
let hoursAway = 0;
/**
 * Leaves the tab and comes back four hours later, until that shows what is expected: one check may still be running.
 */
const comeBackTo = (page: Page, expected: Locator, isThere = true) =>
  expect
    .poll(
      async () => {
        hoursAway += 4;
        await page.evaluate((away) => {
          const now = Date.now;
          // Listeners run during the dispatch, so the clock is ahead just for them and right again
          // afterwards. What they put off until later sees the real time.
          Date.now = () => now() + away;
          document.dispatchEvent(new Event('visibilitychange'));
          Date.now = now;
        }, hoursAway * HOUR_MS);
        // Answers at once instead of waiting, which leaves the waiting to the poll: every further
        // try moves the clock on by another four hours.
        return expected.isVisible();
      },
      { interval: 500 },
    )
    .toBe(isThere);

const updateEntryOf = (page: Page) => page.getByRole('menuitem', { name: 'تحديث التطبيق' });

it('tells an open tab of a newer build, and lets it print and export with its own', async () => {
  builds.publish({ buildId: 'second', capabilities: ['whole_transactions'] });
  await rana.getByTestId('profile-button').click();
  await comeBackTo(rana, updateEntryOf(rana));
  await rana.keyboard.press('Escape');

  await rana.getByTestId('patient-options').click();
  // Listens before the press, as a download that starts at once would otherwise be missed.
  const download = rana.waitForEvent('download');
  await rana.getByTestId('export-xlsx').click();
  expect((await download).suggestedFilename()).toContain('.xlsx');
  await rana.getByTestId('patient-options').click();
  await rana.getByTestId('export-print').click();
  await rana.locator('iframe[srcdoc*="الخطيب"]').waitFor({ state: 'attached' });
  expect(await buildOf(rana)).toBe('first');
});

it('lets people save what they typed before a required update, and work on when it is no longer required', async () => {
  const levels = capabilityLevelsOf(clinic.server.services.store);
  await rana.getByRole('button', { name: 'إضافة مريض' }).click();
  await rana.getByLabel('الاسم الأول').fill('ياسمين');

  // The first build was published without this capability and the second with it, so the
  // requirement concerns the open tab and an update would meet it.
  levels.set('whole_transactions', 'required', 'test');
  const required = rana.getByTestId('update-required-screen');
  await comeBackTo(rana, required);
  await rana.getByRole('button', { name: 'تحديث الآن' }).click();
  // With a name typed but not saved, the update asks first. Going back to the form hides the
  // required screen until the patient is saved, and then it returns.
  await rana.getByRole('button', { name: 'متابعة التعديل' }).click();
  await rana.getByRole('button', { name: 'حفظ' }).click();
  await required.waitFor();
  levels.clear('whole_transactions');
  await comeBackTo(rana, required, false);
  await rana.getByText('ياسمين').first().waitFor();
});

it('recommends an update again six hours after somebody put it off', async () => {
  capabilityLevelsOf(clinic.server.services.store).set('whole_transactions', 'recommended', 'test');
  const question = rana.getByRole('dialog', { name: 'يتوفّر تحديث مهمّ' });
  const putOff = async () => {
    await question.getByRole('button', { name: 'لاحقًا' }).click();
    await question.waitFor({ state: 'detached' });
  };
  await comeBackTo(rana, question);
  await putOff();
  // Moves the stored time back by six hours: put off at 10:00 becomes put off at 04:00. This is
  // done in the other tab because a browser reports a change of storage only to the tabs that
  // didn't make it.
  await other.evaluate((passed) => {
    const key = 'device/recommendedUpdatePromptSnooze';
    const snooze = JSON.parse(localStorage.getItem(key) ?? '');
    localStorage.setItem(key, JSON.stringify({ ...snooze, at: snooze.at - passed }));
  }, 6 * HOUR_MS);
  await question.waitFor();
  await putOff();
});

it('opens the newer build where somebody presses, and nowhere else', async () => {
  await rana.getByTestId('profile-button').click();
  await updateEntryOf(rana).click();
  await expect.poll(() => buildOf(rana)).toBe('second');
  await rana.getByText('ياسمين').first().waitFor();
  expect(await buildOf(other)).toBe('first');
  // The tab that stays on the first build must still be able to open a form after its neighbour
  // has switched.
  await other.getByRole('button', { name: 'إضافة مريض' }).click();
  await other.getByLabel('الاسم الأول').waitFor();
  await other.close();
});

it('opens without a network also for whoever signed out and in again', async () => {
  await signOutOn(rana);
  await rana.getByTestId('welcome-sign-in').waitFor();
  await signInOn(rana, 'owner');
  // The cache has to hold the application again before the server stops, or the page below would
  // have nothing to load from.
  await waitForAppCache(rana);
  await clinic.server.stop();
  await rana.goto('/');
  await rana.getByText('ياسمين').first().waitFor();
  expect(clinic.faults).toEqual([]);
});
