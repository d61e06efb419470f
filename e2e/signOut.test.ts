import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, openClinic, PASSWORD } from './support/clinic.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

/** Everything that a browser keeps for the application, read as text. */
const readStorage = (page: Page) =>
  page.evaluate(async () => {
    const kept = [JSON.stringify(localStorage), JSON.stringify(sessionStorage)];
    /** The browser gives up on a file that changes meanwhile. */
    const readFile = async (file: FileSystemFileHandle): Promise<string> => {
      try {
        return await (await file.getFile()).text();
      } catch (error) {
        if ((error as DOMException).name !== 'NotReadableError') throw error;
        return readFile(file);
      }
    };
    const read = async (folder: FileSystemDirectoryHandle) => {
      for await (const entry of folder.values()) {
        if (entry.kind === 'directory') await read(entry as FileSystemDirectoryHandle);
        else kept.push(`${entry.name}: ${await readFile(entry as FileSystemFileHandle)}`);
      }
    };
    await read(await navigator.storage.getDirectory());
    for (const name of await caches.keys()) kept.push(`cache ${name}`);
    for (const { name } of await indexedDB.databases()) kept.push(`database ${name}`);
    return kept.join('\n');
  });

it('leaves nothing of the clinic in the browser, with the server or without it', async () => {
  for (const isServerAway of [false, true]) {
    const rana = await clinic.signIn('owner');
    await expect.poll(() => readStorage(rana)).toContain('الخطيب');
    if (isServerAway) await clinic.server.stop();

    await rana.getByTestId('profile-button').click();
    await rana.getByRole('menuitem', { name: 'تسجيل الخروج' }).click();
    await rana.getByRole('button', { name: 'مسح بيانات هذا الجهاز والخروج' }).click();
    await rana.getByTestId('welcome-sign-in').waitFor();

    const kept = await readStorage(rana);
    for (const trace of ['الخطيب', 'عيادة', 'access_token', 'demo.quorvelane.test', 'cache', 'database']) {
      expect(kept).not.toContain(trace);
    }
    await rana.reload({ timeout: 5000 }).catch(() => {});
    if (isServerAway) await clinic.server.restart();
    await rana.goto('/patients');
    await rana.getByTestId('welcome-sign-in').waitFor();
    await rana.context().close();
  }
  expect(clinic.faults).toEqual([]);
});

it('is signed out also when the page is closed before the server has answered', async () => {
  const rana = await clinic.signIn('owner');
  await rana.route('**/auth/v1/logout*', () => {});
  await rana.getByTestId('profile-button').click();
  await rana.getByRole('menuitem', { name: 'تسجيل الخروج' }).click();
  await rana.getByRole('button', { name: 'مسح بيانات هذا الجهاز والخروج' }).click();
  await rana.getByText('جارٍ تسجيل الخروج').waitFor();
  await rana.reload();
  await rana.getByTestId('welcome-sign-in').waitFor();
  expect(await readStorage(rana)).not.toMatch(/الخطيب|access_token/);
});

it('takes the data of whoever was here before along, unless something of theirs is still to be sent', async () => {
  const page = await clinic.signIn('owner');
  await expect.poll(() => readStorage(page)).toContain('الخطيب');
  clinic.server.services.store.sqlite.exec('delete from sessions');
  await page.reload();
  await page.getByRole('button', { name: /انتهت صلاحية الجلسة/ }).click();
  await page.getByRole('menuitem', { name: 'تسجيل الدخول' }).click();
  await page.getByRole('button', { name: 'تسجيل الدخول' }).click();
  await page.getByTestId('email-or-phone-input').fill('assistant@demo.quorvelane.test');
  await page.getByTestId('password-input').fill(PASSWORD);
  await page.getByTestId('sign-in-button').click();
  await page.getByTestId('patients').waitFor();

  await page.getByTestId('profile-button').click();
  await page.getByRole('menuitem', { name: 'تسجيل الخروج' }).click();
  await page.getByRole('button', { name: 'مسح بيانات هذا الجهاز والخروج' }).click();
  await page.getByTestId('welcome-sign-in').waitFor();
  expect(await readStorage(page)).not.toContain('الخطيب');
});
