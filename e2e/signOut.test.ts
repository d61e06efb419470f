/*
 * Checks what a browser still holds after a sign-out, and what it must hold on to. `readStorage`
 * gives everything as one text to search for names, while `keptOnDevice` tells whose databases and
 * sessions are there. Several tests delay or swallow the answer to the logout request, and in that
 * gap open, reload or close tabs. The last ones change the server itself: they delete its
 * sessions, restart it, or put back an older copy of its database. All share one server, so such
 * changes last beyond their test.
 */
import { cpSync, rmSync } from 'node:fs';
import { setTimeout } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { ANDROID_PHONE } from './support/androidPhone.ts';
import { type Clinic, enterPassword, openClinic, signOutOn } from './support/clinic.ts';
import { dataSystemOf } from './support/dataSystemOf.ts';
import { openTab } from './support/openTab.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

/** Everything that a browser keeps for the application, read as text. */
const readStorage = (page: Page) =>
  page.evaluate(async () => {
    const kept = [JSON.stringify(localStorage), JSON.stringify(sessionStorage)];
    /** Tries again where the browser gives up because the file has changed meanwhile. */
    const readFile = async (file: FileSystemFileHandle): Promise<string> => {
      try {
        // The inner `await` matters: without it, a failed read would leave the function before
        // `catch` could see it.
        return await (await file.getFile()).text();
      } catch (error) {
        // Only this error is worth another attempt, which asks for the file anew. Any other one
        // ends the test.
        if ((error as DOMException).name !== 'NotReadableError') throw error;
        return readFile(file);
      }
    };
    const read = async (folder: FileSystemDirectoryHandle) => {
      for await (const entry of folder.values()) {
        // Descends into folders, and keeps the name of a file along with its content, so a telling
        // file name is found as well.
        if (entry.kind === 'directory') await read(entry as FileSystemDirectoryHandle);
        else kept.push(`${entry.name}: ${await readFile(entry as FileSystemFileHandle)}`);
      }
    };
    await read(await navigator.storage.getDirectory());
    // Caches and databases are listed by name only. The words in front make the mere existence of
    // one visible in the text.
    for (const name of await caches.keys()) kept.push(`cache ${name}`);
    for (const { name } of await indexedDB.databases()) kept.push(`database ${name}`);
    return kept.join('\n');
  });

it('leaves nothing of the clinic in the browser', async () => {
  const rana = await clinic.signIn('owner');
  // Waits until the family name has been synced to the device. It also proves that the search can
  // find it: otherwise its absence later would mean nothing.
  await expect.poll(() => readStorage(rana)).toContain('الخطيب');
  await signOutOn(rana);
  await rana.getByTestId('welcome-sign-in').waitFor();

  const kept = await readStorage(rana);
  // The last two words are those that `readStorage` puts before each cache and database, so even
  // an empty one fails here.
  for (const trace of ['الخطيب', 'عيادة', 'access_token', 'demo.quorvelane.test', 'cache', 'database']) {
    expect(kept).not.toContain(trace);
  }
  await rana.goto('/patients');
  await rana.getByTestId('welcome-sign-in').waitFor();
  // The welcome page is already showing, so the count is final. This notice appears when data of
  // somebody has stayed behind.
  expect(await rana.getByTestId('data-on-device').count()).toBe(0);
  expect(clinic.faults).toEqual([]);
});

/** Whose databases and sessions lie on the device. */
const keptOnDevice = (page: Page) =>
  page.evaluate(async () => {
    const files: string[] = [];
    // Reads the names at the top level only, which is where the databases lie.
    for await (const name of (await navigator.storage.getDirectory()).keys()) files.push(name);
    const texts = Object.values(localStorage).filter((text) => text.includes('refresh_token'));
    // One database can have several files: `quorvelane-7.db` and `quorvelane-7.db-wal` both give
    // '7', and the set makes one of them. Files with other names give undefined and are dropped.
    return {
      databases: [...new Set(files.map((name) => name.match(/^quorvelane-(.+)\.db/)?.[1]).filter(Boolean))],
      sessions: texts.map((text) => JSON.parse(text).user.email),
    };
  });
const NOTHING = { databases: [], sessions: [] };

/**
 * Imitates a sync that is cut off in the middle of a transaction, while another tab saves something. The sync of all
 * tabs writes through the database of one of them.
 */
const cutOffSync = async (writing: Page, saving: Page) => {
  // Fetches both handles first, while neither database is blocked.
  const [cutOff, other] = [await dataSystemOf(writing), await dataSystemOf(saving)];
  await cutOff.evaluate(
    ({ powersync }) =>
      new Promise<void>((begun) => {
        // Not awaited, so `evaluate` returns once `begun` is called, while the lock is still held.
        void powersync.writeLock(async (tx) => {
          // `IMMEDIATE` takes SQLite's write lock at once instead of at the first change. The
          // callback ends without a commit, which leaves the transaction cut off.
          await tx.execute('BEGIN IMMEDIATE');
          begun();
          await new Promise((resolve) => window.setTimeout(resolve, 500));
        });
      }),
  );
  // Deletes no row, but has to ask for the right to write like a real change. It isn't awaited,
  // because it may have to wait for the other tab.
  await other.evaluate(({ powersync }) => void powersync.execute('DELETE FROM chairs WHERE false'));
  // Outlasts the 500 ms for which the lock is held, so that both tabs have met the cut-off
  // transaction on return.
  await setTimeout(1000);
};

/** Delays the answer to a sign-out: what the other tabs do meanwhile must change nothing. */
const answerLogoutAfter = (page: Page, milliseconds: number) =>
  page.context().route('**/auth/v1/logout*', async (route) => {
    await setTimeout(milliseconds);
    // The tab may be gone after the delay, and then there is nothing left to continue.
    await route.continue().catch(() => {});
  });

it('leaves nothing behind in other tabs, also in one that is opened meanwhile', async () => {
  const first = await clinic.signIn('owner');
  await answerLogoutAfter(first, 2000);
  const second = await openTab(first);
  await first.reload();
  await first.getByTestId('patients').waitFor();
  // Stays blank until the sign-out is under way, and only then loads the clinic.
  const late = await first.context().newPage();

  await signOutOn(first);
  await first.getByText('جارٍ تسجيل الخروج').waitFor();
  await late.goto('/patients');
  for (const tab of [first, second, late]) await tab.getByTestId('welcome-sign-in').waitFor();
  expect(await keptOnDevice(first)).toEqual(NOTHING);

  // Whoever signs in next stays signed in.
  await clinic.signInOn(second, 'assistant');
  // Nobody touches this tab: it must follow the sign-in that was made in the other one.
  await first.getByTestId('patients').waitFor();
  const { databases, sessions } = await keptOnDevice(first);
  // Two tabs are open, yet they must share one database.
  expect(databases).toHaveLength(1);
  expect(sessions).toEqual(['assistant@demo.quorvelane.test']);
  expect(clinic.faults).toEqual([]);

  // Both databases must close even then: a sign-out waits for them.
  const systems = [await dataSystemOf(first), await dataSystemOf(second)];
  await cutOffSync(second, first);
  await Promise.all(systems.map((system) => system.evaluate(({ powersync }) => powersync.close())));
});

it('lets the same person sign in again in two tabs of a phone', async () => {
  // Browsers of phones have no worker that syncs for all tabs: one tab does it, and the others wait for their turn.
  const first = await clinic.signIn('doctor', ANDROID_PHONE);
  const second = await openTab(first);
  await signOutOn(first);
  for (const tab of [first, second]) await tab.getByTestId('welcome-sign-in').waitFor();
  await clinic.signInOn(first, 'doctor');
  // The second tab gets in by the sign-in of the first, once its turn has come.
  for (const tab of [first, second]) await tab.getByTestId('patients').waitFor();
});

it('lets another tab finish the sign-out when its own is closed', async () => {
  const first = await clinic.signIn('owner');
  // A minute is long enough that the first tab is closed below before its request is answered.
  await answerLogoutAfter(first, 60_000);
  const second = await openTab(first);
  await signOutOn(first);
  // Closing the first tab earlier would test nothing, as the second might not know of the sign-out
  // yet.
  await second.getByText('جارٍ تسجيل الخروج').waitFor();
  await first.close();
  await second.getByTestId('welcome-sign-in').waitFor();
  expect(await keptOnDevice(second)).toEqual(NOTHING);
});

it('wipes the device also when another tab hears late of the sign-out', async () => {
  const first = await clinic.signIn('owner');
  // As in a tab that the browser has put to sleep.
  await first.context().addInitScript(() => {
    // `sessionStorage` belongs to one tab, so the mark slows down only the second one although the
    // script runs in all pages loaded from now on.
    if (!sessionStorage.getItem('sleeps')) return;
    const { addEventListener } = BroadcastChannel.prototype;
    BroadcastChannel.prototype.addEventListener = function (
      this: BroadcastChannel,
      type: string,
      listener: (event: Event) => void,
    ) {
      // Hands each message on 8 seconds late. Listeners for other events are registered unchanged.
      const later = (event: Event) => window.setTimeout(() => listener(event), 8000);
      return addEventListener.call(this, type, type === 'message' ? later : listener);
    } as typeof addEventListener;
  });
  const second = await first.context().newPage();
  // A blank page has no storage of the application's origin, so the mark is set on a page of it.
  // It takes effect with the next load, when the script runs again.
  await second.goto('/auth');
  await second.evaluate(() => sessionStorage.setItem('sleeps', 'yes'));
  await second.goto('/patients');
  await second.getByTestId('patients').waitFor();
  await signOutOn(first);
  await first.getByTestId('welcome-sign-in').waitFor();
  await second.getByTestId('welcome-sign-in').waitFor();
  expect(await keptOnDevice(first)).toEqual(NOTHING);
});

it('is signed out also when the page is closed before the server has answered', async () => {
  const rana = await clinic.signIn('owner');
  // Never answers, so the sign-out is still pending when the page is reloaded.
  await rana.route('**/auth/v1/logout*', () => {});
  await signOutOn(rana);
  await rana.getByText('جارٍ تسجيل الخروج').waitFor();
  await rana.reload();
  await rana.getByTestId('welcome-sign-in').waitFor();
  expect(await readStorage(rana)).not.toMatch(/الخطيب|access_token/);
});

it('also wipes the data of a former user of whom nothing is unsent', async () => {
  const page = await clinic.signIn('owner');
  await expect.poll(() => readStorage(page)).toContain('الخطيب');
  // Removes the sessions behind the application's back: the device learns of it only when it next
  // asks the server.
  clinic.server.services.store.sqlite.exec('delete from sessions');
  await page.reload();
  await page.getByRole('button', { name: /انتهت صلاحية الجلسة/ }).click();
  await page.getByRole('menuitem', { name: 'تسجيل الدخول' }).click();
  await page.getByRole('button', { name: 'تسجيل الدخول' }).click();
  // Somebody else signs in where the owner's session has ended, which makes the owner a former
  // user whose data is still on the device.
  await enterPassword(page, 'assistant@demo.quorvelane.test');
  await page.getByTestId('patients').waitFor();

  // The server that has it is still the same after a restart.
  await clinic.server.stop();
  await clinic.server.restart();
  await signOutOn(page);
  await page.getByTestId('welcome-sign-in').waitFor();
  expect(await readStorage(page)).not.toContain('الخطيب');
});

const addPatient = async (page: Page, name: string) => {
  await page.getByTestId('add-patient-button').click();
  await page.getByLabel('الاسم الأول').fill(name);
  await page.getByTestId('form-save').click();
  // Waits for the name on the screen, which doesn't need the server. Whether it has arrived there
  // is what `countOnServer` tells.
  await page.getByText(name).waitFor();
};
const countOnServer = (name: string) =>
  clinic.server.services.rows.find('patient_profiles', { first_name: name }).length;

it('keeps everything on the device while nobody knows what the server has, until the same person is back', async () => {
  const { server } = clinic;
  const rana = await clinic.signIn('owner');
  const { name: file } = server.services.store.sqlite;
  await server.stop();
  // Copies the database while no server writes to it. This is the state before the first patient
  // is added.
  cpSync(file, `${file}.copy`);
  await server.restart();
  await addPatient(rana, 'نوّار');
  // The patient must have arrived, so that the device has nothing unsent when the server
  // disappears.
  await expect.poll(() => countOnServer('نوّار')).toBe(1);
  await server.stop();

  // Unlike `signOutOn`, this expects the question that promises to wipe nothing, and the notice
  // afterwards that data is still on the device.
  const leave = async () => {
    await rana.getByTestId('profile-button').click();
    await rana.getByRole('menuitem', { name: 'تسجيل الخروج' }).click();
    const question = rana.getByTestId('question-dialog');
    await question.getByText(/لن يُمسح منه شيء/).waitFor();
    await question.getByRole('button', { name: 'تسجيل الخروج' }).click();
    await rana.getByTestId('welcome-sign-in').waitFor();
    await rana.getByTestId('data-on-device').waitFor();
  };
  await leave();
  // Puts the older copy in place of the database: the server comes back without a patient that it
  // had already confirmed.
  rmSync(file);
  cpSync(`${file}.copy`, file);
  await server.restart();
  // Makes sure that the patient is gone, so that the count of 1 further down can only come from
  // the device.
  expect(countOnServer('نوّار')).toBe(0);

  // Somebody else may come and go meanwhile.
  await clinic.signInOn(rana, 'assistant');
  await signOutOn(rana);
  // The sign-out of the assistant wipes their own data, and the owner's has to survive it.
  await rana.getByTestId('data-on-device').waitFor();

  await clinic.signInOn(rana, 'owner');
  await expect.poll(() => countOnServer('نوّار')).toBe(1);

  // Without a session, the next patient can't be sent, and the notice must say that something is
  // waiting.
  clinic.endSessions();
  await addPatient(rana, 'سلافة');
  await rana
    .getByTestId('session-expired')
    .getByText(/بانتظار الإرسال/)
    .waitFor();
  await leave();
  await clinic.signInOn(rana, 'owner');
  await expect.poll(() => countOnServer('سلافة')).toBe(1);
});
