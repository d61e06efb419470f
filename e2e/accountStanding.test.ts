/*
 * Follows accounts through deletion, unanswered terms, bans and expired sessions, in a real
 * browser against a running server. All tests share one clinic, so what one leaves behind is there
 * for the next, and each of them signs in as somebody. They set the stage directly in the server's
 * store or the browser's storage, then watch what the page makes of it. `clinic.faults` gathers up
 * what went wrong on the way, and some tests end by checking that nothing unexpected is in it.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { accountDeletionsOf } from '../apps/server/src/auth/deletion/accountDeletions.ts';
import { userMetadataOf } from '../apps/server/src/auth/userMetadata.ts';
import { type Clinic, enterPassword, openClinic } from './support/clinic.ts';
import { expireToken } from './support/expireToken.ts';
import { waitForAppCache } from './support/waitForAppCache.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

const userIdOf = (email: string) => {
  const account = clinic.server.services.accounts.findAccount({ email });
  if (!account) throw new Error(`Nobody has the address ${email}`);
  return account.id;
};

it('reminds people that their account will be deleted, and lets them cancel that', async () => {
  const deletions = accountDeletionsOf(clinic.server.services.store);
  const userId = userIdOf('doctor@demo.quorvelane.test');
  // Scheduled before the sign-in, so that the banner is there when the clinic opens.
  deletions.schedule(userId);
  const page = await clinic.signIn('doctor');
  await page.getByTestId('cancel-account-deletion').click();
  await page.getByTestId('account-deletion-banner').waitFor({ state: 'detached' });
  expect(deletions.find(userId)).toBeUndefined();

  // The second half takes the person's own way: request, code from the message, confirmation, and
  // cancelling again. The account must end up unscheduled, as later tests sign in with it.
  await page.goto('/settings/delete-account');
  await page.getByTestId('delete-account-request').click();
  await page.getByTestId('delete-account-code').waitFor();
  await page.getByTestId('delete-account-code').fill(await clinic.readCode('doctor@demo.quorvelane.test'));
  await page.getByTestId('delete-account-confirm').click();
  await page.getByTestId('delete-account-cancel').click();
  await page.getByTestId('delete-account-request').waitFor();
  expect(deletions.find(userId)).toBeUndefined();
  expect(clinic.faults).toEqual([]);
});

it('asks people who have not agreed to the terms, until they do', async () => {
  // Takes back the agreement, so that the question is due at the next sign-in.
  userMetadataOf(clinic.server.services.store).merge(userIdOf('owner@demo.quorvelane.test'), {
    terms_accepted_at: null,
  });
  // Requests that a service worker answers would pass by `page.route`, and the files below would
  // arrive after all.
  const page = await clinic.openDevice({ serviceWorkers: 'block' });
  // The files of a notice, a page and a menu don't arrive: each fails alone.
  const lost = /\/(TermsQuestion|appointments|PatientOptionsMenu)-\w+\.js$/;
  // Set before the sign-in, so that even the first attempt to load these files fails.
  await page.route(lost, (route) => route.abort());
  await clinic.signInOn(page, 'owner');
  await page.getByTestId('patient-options').click();
  await page.getByText('تعذّر التحميل').waitFor();
  await page.getByTestId('tab-appointments').click();
  await page.getByRole('button', { name: 'إعادة المحاولة' }).waitFor();
  await page.unroute(lost);
  await page.getByRole('button', { name: 'إعادة المحاولة' }).click();
  await page.getByRole('button', { name: 'إضافة موعد' }).waitFor();
  // `splice(0)` also empties the list, so the check at the end sees just what happened after this
  // point. The aborted files account for the errors that are filtered out.
  expect(clinic.faults.splice(0).filter((fault) => !fault.includes('AsyncRequireError'))).toEqual([]);
  // The file of this question was among the lost ones, so opening it now shows that the
  // application recovers from that.
  await page.getByTestId('terms-open').click();
  await page.getByTestId('terms-refuse').click();
  await page.getByRole('button', { name: 'الانتقال إلى حذف الحساب' }).click();
  await page.getByTestId('delete-account-request').waitFor();
  // The settings still lie over the banner.
  await page.keyboard.press('Escape');
  await page.getByTestId('terms-open').click();
  await page.getByTestId('terms-accept').click();
  await page.getByTestId('terms-banner').waitFor({ state: 'detached' });
  // A fresh load shows that the consent was stored and the banner not merely hidden. `count`
  // doesn't wait, hence the wait for the patients first.
  await page.goto('/');
  await page.getByTestId('patients').waitFor();
  expect(await page.getByTestId('terms-banner').count()).toBe(0);
  expect(clinic.faults).toEqual([]);
});

it('shuts a banned member out of an open clinic', async () => {
  const page = await clinic.signIn('assistant');
  const { rows, store } = clinic.server.services;
  const now = new Date().toISOString();
  // Written while the page is already open: the ban has to reach it without a reload.
  store.transaction(() =>
    rows.write('user_bans', {
      id: 'ban',
      user_id: userIdOf('assistant@demo.quorvelane.test'),
      created_at: now,
      updated_at: now,
    }),
  );
  await page.getByTestId('banned-state').waitFor();
  expect(await page.getByTestId('patients').count()).toBe(0);
  await page.getByTestId('banned-sign-out').click();
  await page.getByTestId('welcome-sign-in').waitFor();
});

it('says of a banned clinic that it is banned, and leads to another one', async () => {
  const page = await clinic.signIn('owner');
  const { rows, store } = clinic.server.services;
  const [banned] = rows.find('organizations', { name: 'عيادة الياسمين' });
  if (!banned) throw new Error('The demonstration clinic is missing');
  // `banned` keeps the row as it was before, so writing it back with `banned_at` null lifts the
  // ban below.
  store.transaction(() => rows.write('organizations', { ...banned, banned_at: new Date().toISOString() }));
  await page.getByRole('heading', { name: 'قمنا بحظر «عيادة الياسمين»' }).waitFor();
  // The ban was first noticed by an open page; now the application has to start with it.
  await page.reload();
  await page.getByTestId('banned-clinic-state').waitFor();
  expect(await page.getByRole('button', { name: 'إضافة مريض' }).count()).toBe(0);

  await page.getByTestId('banned-clinic-open-other').click();
  await page.getByTestId('patients').waitFor();
  // Lifts the ban, because the clinic is shared with the tests that follow.
  store.transaction(() => rows.write('organizations', { ...banned, banned_at: null }));
  // Requests that were under way when the clinic was banned are refused.
  expect(clinic.faults.filter((fault) => !fault.includes('403'))).toEqual([]);
});

it('keeps unsent changes on a device that doesn’t know that the deletion of the account was cancelled', async () => {
  const email = 'doctor@demo.quorvelane.test';
  const page = await clinic.signIn('doctor');
  // Parts of the application load on demand, so they must be on the device before the server goes
  // away.
  await waitForAppCache(page);
  await clinic.server.stop();
  await page.getByRole('button', { name: 'إضافة مريض' }).click();
  await page.getByLabel('الاسم الأول').fill('وحيدة');
  await page.getByRole('button', { name: 'حفظ' }).click();
  await page.getByText('وحيدة', { exact: true }).waitFor();
  // Leaves the application, so that no open page sends the new patient as soon as the server is
  // back.
  await page.goto('about:blank');

  // Weeks later the session has ended, and the day has passed on which the account was to be deleted.
  await clinic.server.restart();
  const { rows } = clinic.server.services;
  // The start of 1970 is past on any clock. The server knows of no such deletion, as the first
  // test cancelled it, so the device's note is out of date.
  const schedule = JSON.stringify({ userId: userIdOf(email), date: new Date(0).toISOString() });
  // Runs before the page's own scripts, so the application finds the note when it starts. It can't
  // be written directly from `about:blank`, which has no access to the storage of the
  // application's origin.
  await page.addInitScript((text) => localStorage.setItem('device/lastKnownDeletionSchedule', text), schedule);
  clinic.endSessions();
  await page.goto('/patients');
  await page.getByRole('button', { name: 'انتهت صلاحية الجلسة' }).click();
  await page.getByRole('menuitem', { name: 'تسجيل الدخول' }).click();
  await page.getByTestId('question-dialog').getByRole('button', { name: 'تسجيل الدخول' }).click();
  await enterPassword(page, email);
  // Exactly one row on the server: the change was neither wiped with the old note nor sent twice.
  await expect.poll(() => rows.find('patient_profiles', { first_name: 'وحيدة' }).length).toBe(1);
});

// Unlike the test before, this one leaves no unsent change on the device, and here the past date
// leads to a wipe.
it('wipes a device that was off when the account was deleted, and says so', async () => {
  const page = await clinic.signIn('receptionist');
  const userId = userIdOf('receptionist@demo.quorvelane.test');
  const schedule = JSON.stringify({ userId, date: new Date(0).toISOString() });
  await expireToken(page);
  // A plain file of the same origin gives access to its `localStorage` while the application isn't
  // running.
  await page.goto('/manifest.json');
  await page.evaluate((text) => localStorage.setItem('device/lastKnownDeletionSchedule', text), schedule);
  // Without a session the expired token can't be renewed.
  clinic.server.services.store.sqlite.exec('delete from sessions');
  await page.goto('/patients');
  await page.getByTestId('account-deleted').waitFor();
  // Lists the names at the top of the browser's private file system, joined into one text so that
  // the id is also found inside a longer name.
  const readFiles = () =>
    page.evaluate(async () => {
      const names: string[] = [];
      for await (const name of (await navigator.storage.getDirectory()).keys()) names.push(name);
      return names.join();
    });
  // Polled, because the files may still be going when the message is already shown.
  await expect.poll(readFiles).not.toContain(userId);
  await page.getByRole('button', { name: 'العودة إلى تسجيل الدخول' }).click();
  await page.getByTestId('welcome-sign-in').waitFor();
  expect(await page.getByTestId('data-on-device').count()).toBe(0);
});
