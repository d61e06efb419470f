/*
 * Drives tabs of one browser against a demonstration clinic that all tests here share, to see what
 * the tabs have in common and what each keeps for itself: the chosen clinic, the sign-in, the
 * database and its sync. Tests sign in through `clinic`, mostly open a second tab in the same
 * browser context, and may change or read the server's rows directly to compare them with the
 * screen. Errors thrown in tabs from `openTab` are pushed to `clinic.faults`, which several tests
 * expect to be empty at the end.
 */
import type { DBAdapter } from '@powersync/common';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { PATIENCE_MS } from '../tools/patience.mts';
import { type Clinic, enterPassword, openClinic } from './support/clinic.ts';
import { dataSystemOf } from './support/dataSystemOf.ts';
import { onlyInChromium } from './support/onlyInChromium.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

/**
 * The given page must be signed in already: the new tab shares the storage of its context, and
 * waits for a list of patients that needs no further sign-in.
 */
const openTab = async (page: Page) => {
  const tab = await page.context().newPage();
  tab.on('pageerror', (error) => clinic.faults.push(String(error)));
  await tab.goto('/patients');
  await tab.getByTestId('patients').waitFor();
  return tab;
};

const chooseClinic = async (page: Page, name: string) => {
  await page.getByTestId('profile-button').click();
  await page.getByRole('menuitemcheckbox', { name }).click();
  await page.getByTestId('patients').waitFor();
};

it('lets each tab work in its own clinic while data keeps coming in, and after a reload', async () => {
  const first = await clinic.signIn('owner');
  const second = await openTab(first);
  await second.getByRole('button', { name: 'إضافة مريض' }).click();
  await second.getByLabel('الاسم الأول').fill('وفاء');
  // The other tab has a half-filled form open at this moment. If the choice reached that tab, its
  // patient would be saved in the wrong clinic.
  await chooseClinic(first, 'عيادة النور');

  const { store, rows } = clinic.server.services;
  const [profile] = rows.find('user_profiles', { first_name: 'رنا' });
  if (!profile) throw new Error('The demonstration clinic has no owner');
  // The changes are spread over about four seconds, so that the sync delivers while the form is
  // open. Seeing the tenth name shows that both tabs kept up to the end.
  for (let change = 1; change <= 10; change++) {
    store.transaction(() => rows.write('user_profiles', { ...profile, first_name: `رنا ${change}` }));
    await second.waitForTimeout(400);
  }
  // Behind the open form, too.
  for (const tab of [first, second]) {
    await tab.getByRole('button', { name: 'رنا 10', includeHidden: true }).waitFor();
  }

  // Saves the open form and gives the name of the clinic in which the server stored the patient.
  // The first name must not be in use yet, as exactly one row has to have it.
  const saveIn = async (tab: Page, name: string) => {
    await tab.getByRole('button', { name: 'حفظ' }).click();
    await expect.poll(() => rows.find('patient_profiles', { first_name: name }).length).toBe(1);
    const [patient] = rows.find('patient_profiles', { first_name: name });
    return rows.read('organizations', patient?.organization_id ?? '')?.name;
  };
  expect(await saveIn(second, 'وفاء')).toBe('عيادة الياسمين');
  // Loading the page anew clears its memory, so the tab must find its own clinic again although
  // the first tab has chosen another since.
  await second.goto('/patients?new=patient');
  await second.getByLabel('الاسم الأول').fill('هناء');
  expect(await saveIn(second, 'هناء')).toBe('عيادة الياسمين');
  expect(clinic.faults).toEqual([]);
});

it('signs out in all tabs, and lets the next person into all of them', async () => {
  const first = await clinic.signIn('owner');
  const second = await openTab(first);
  // Both tabs ask before either is answered, so the second still has its dialog open when the
  // first one signs out.
  for (const tab of [second, first]) {
    await tab.getByTestId('profile-button').click();
    await tab.getByRole('menuitem', { name: 'تسجيل الخروج' }).click();
    await tab.getByTestId('question-dialog').waitFor();
  }
  await first.getByRole('button', { name: 'مسح بيانات هذا الجهاز والخروج' }).click();
  for (const tab of [first, second]) await tab.getByTestId('welcome-sign-in').waitFor();

  // Only the first tab signs in; the second must follow without a click.
  await clinic.signInOn(first, 'assistant');
  await second.getByRole('button', { name: 'هدى منصور' }).waitFor();
  await second.getByTestId('patients').waitFor();
  // What the first person was asked is not for the second to answer.
  expect(await second.getByTestId('question-dialog').count()).toBe(0);
  expect(clinic.faults).toEqual([]);
});

it('keeps a patient in view beside the calendar, until another clinic is chosen', async () => {
  const rana = await clinic.signIn('owner');
  // Until the first sync is over, the list moves under the pointer.
  const system = await dataSystemOf(rana);
  const isSynced = () => system.evaluate(({ currentStatus }) => currentStatus.isFirstSyncCompleted);
  await expect.poll(isSynced).toBe(true);
  await rana.getByTestId('tab-appointments').click();
  await rana.getByTestId('mini-app-rail-patients').click();
  const panel = rana.getByTestId('mini-app-sidebar');
  // Matches only ids that go on with hexadecimal digits and a hyphen, as a UUID does, and so
  // leaves out other parts whose ids start alike.
  const patients = panel.getByTestId(/^patient-row-[\da-f]+-/);
  await patients.nth(1).click();
  await panel.getByTestId('patient-edit').waitFor();
  // After going back, the same row must open a second time.
  await panel.getByRole('button', { name: 'رجوع' }).click();
  await patients.nth(1).click();
  await panel.getByTestId('patient-edit').waitFor();
  expect(new URL(rana.url()).pathname).toBe('/appointments');

  await rana.getByTestId('profile-button').click();
  await rana.getByRole('menuitemcheckbox', { name: 'عيادة النور' }).click();
  // The patient belongs to the clinic that was left, so the panel has to fall back to the list.
  await panel.getByTestId('patient-edit').waitFor({ state: 'detached' });
  await patients.first().waitFor();
  expect(clinic.faults).toEqual([]);
});

onlyInChromium('reads the clinic while the sync holds the database, also right after a save', async () => {
  const rana = await clinic.signIn('doctor');
  const system = await dataSystemOf(rana);
  const counts = await system.evaluate(async ({ powersync }, patienceMs) => {
    // The sync has a worker of its own, and writes through the same connection as this tab.
    const { writer } = await (powersync.database as unknown as { state: Promise<{ writer: DBAdapter }> }).state;
    const count = () => powersync.getAll('select count(*) as patients from patient_profiles');
    // Changes no row, but goes through `execute` like a save, so the reads below come right after
    // a write.
    await powersync.execute('update patient_profiles set note = note where false');
    let letGo = () => {};
    let sync: Promise<void> | undefined;
    // Resolves only once the lock is really held. The lock then lasts until `letGo` is called,
    // because its callback returns a promise that nothing else resolves.
    await new Promise<void>((isHeld) => {
      sync = writer.writeLock(
        () =>
          new Promise<void>((resolve) => {
            letGo = resolve;
            isHeld();
          }),
      );
    });
    const reads = Promise.all([count(), count(), count(), count()]);
    // Reads that wait for the lock lose this race. The result is then the text "held up", whose
    // length is 7, and the check for four counts fails.
    const result = await Promise.race([reads, new Promise((resolve) => setTimeout(resolve, patienceMs, 'held up'))]);
    // Runs after either outcome, so the lock doesn't outlast the test.
    letGo();
    await sync;
    return result;
  }, PATIENCE_MS);
  expect(counts).toHaveLength(4);
});

it('brings every tab back to its place when somebody signs in again after their session was ended', async () => {
  const first = await clinic.signIn('assistant');
  const second = await openTab(first);
  await second.getByTestId('tab-appointments').click();
  const { accounts } = clinic.server.services;
  // Ends the sessions on the server alone; both tabs have to notice it by themselves.
  accounts.endSessions(accounts.findAccount({ email: 'assistant@demo.quorvelane.test' })?.id ?? '');
  await second.getByTestId('session-unavailable-sign-in').waitFor();
  await first.getByTestId('session-unavailable-sign-in').click();
  await enterPassword(first, 'assistant@demo.quorvelane.test');
  await first.getByTestId('patients').waitFor();
  await second.getByRole('heading', { name: 'المواعيد' }).waitFor();
  expect(new URL(second.url()).pathname).toBe('/appointments');
});

it('tells a tab with a newer database engine that the older tabs keep its data up to date', async () => {
  // `itself` tells whether the tab has its own connection, `shown` what its status reports.
  const connectionOf = async (page: Page) =>
    (await dataSystemOf(page)).evaluate(({ powersync, currentStatus }) => ({
      itself: powersync.connected,
      shown: currentStatus.connected,
    }));
  // Requests that a service worker answers would not reach the route below.
  const first = await clinic.firstSignIn('owner', { serviceWorkers: 'block' });
  await expect.poll(() => connectionOf(first)).toEqual({ itself: true, shown: true });
  const second = await first.context().newPage();
  await second.route('**/_expo/**/*.js', async (route) => {
    // Playwright fetches from Node, which doesn't know the browsers' address of the server.
    const url = route.request().url().replace(clinic.url, clinic.server.url);
    const response = await route.fetch({ url });
    const script = await response.text();
    // Puts "newer" in place of the 32 digits behind `worker.js?`. A worker at another address is
    // another worker to the browser, so this tab can't join that of the first.
    await route.fulfill({ response, body: script.replace(/(worker\.js\?)[\da-f]{32}/, '$1newer') });
  });
  await second.goto('/patients');
  await second.getByTestId('patients').waitFor();
  await expect.poll(() => connectionOf(second)).toEqual({ itself: false, shown: true });
  // The tab may still be prefetching other scripts.
  await second.unrouteAll({ behavior: 'wait' });
});
