/*
 * Puts one signed-in browser through faults: an expired session, a server restored from an old
 * copy, a full disk and a broken local database. One test uses a second, fresh device for a first
 * download without room. The tests share the clinic and the page of `rana`, and they build on each
 * other: the last one looks for a patient that the full-disk test saved. Most write a patient
 * through the form and then ask the server's tables whether it has arrived.
 */
import { cpSync, rmSync } from 'node:fs';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { type Clinic, enterPassword, openClinic } from '../support/clinic.ts';
import { dataSystemOf } from '../support/dataSystemOf.ts';

let clinic: Clinic;
let rana: Page;
beforeAll(async () => {
  clinic = await openClinic();
  rana = await clinic.signIn('owner');
});
afterAll(() => clinic.close());

const writePatient = async (name: string) => {
  await rana.getByTestId('add-patient-button').click();
  await rana.getByLabel('الاسم الأول').fill(name);
  await rana.getByTestId('form-save').click();
};
/**
 * Exactly 1, so a patient sent twice fails as well as one that never came.
 */
const hasArrived = (name: string) =>
  expect.poll(() => clinic.server.services.rows.find('patient_profiles', { first_name: name }).length).toBe(1);

it('lets people work on with an expired session, and sends what they wrote once they sign in again', async () => {
  // Ends all sessions on the server without telling the browser, which finds out only when it next
  // talks to the server.
  clinic.server.services.store.sqlite.exec('delete from sessions');
  await writePatient('ثريّا');
  await rana.getByRole('button', { name: /انتهت صلاحية الجلسة/ }).click();
  await rana.getByRole('menuitem', { name: 'تسجيل الدخول' }).click();
  await rana.getByRole('button', { name: 'تسجيل الدخول' }).click();

  await enterPassword(rana, 'owner@demo.quorvelane.test');
  // The name must be on the screen after signing in again: the local data was not thrown away with
  // the old session.
  await rana.getByText('ثريّا').waitFor();
  await hasArrived('ثريّا');
});

it('gives lost rows back to a server that was restored from an old copy, and says so', async () => {
  const { server } = clinic;
  const file = server.services.store.sqlite.name;
  await server.stop();
  // Copied while the server is stopped, so nothing writes to the file meanwhile. The patient
  // written next is missing from the copy.
  cpSync(file, `${file}.copy`);
  await server.restart();
  await writePatient('بعد النسخة');
  await hasArrived('بعد النسخة');

  await server.stop();
  // Puts the server back to before that patient. Its row now exists only on the device, so the
  // second `hasArrived` passes only if the device sends it again.
  rmSync(file);
  cpSync(`${file}.copy`, file);
  await server.restart();
  await rana.getByText(/أُعيد الخادم إلى نسخة أقدم/).waitFor();
  await hasArrived('بعد النسخة');
  await rana.getByText('بعد النسخة').waitFor();
});

it('keeps what was typed while the disk is full', async () => {
  const session = await rana.context().newCDPSession(rana);
  const { origin } = new URL(rana.url());
  const { usage } = await session.send('Storage.getUsageAndQuota', { origin });
  // The quota becomes what is already used, which leaves the origin no room to grow.
  await session.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: usage });
  const system = await dataSystemOf(rana);
  await system.evaluate(async ({ powersync }) => {
    const fill = (bytes: number) =>
      powersync.execute("insert into refused_changes (id, value, seen_at) values (uuid(), ?, '-')", [
        '-'.repeat(bytes),
      ]);
    // Rows of falling size use up the space left inside the database file too: when no row of
    // 1,000,000 characters fits, 10,000 are tried, then 1. Without the small ones, a patient might
    // still find room.
    for (const bytes of [1_000_000, 10_000, 1]) {
      while (
        await fill(bytes).then(
          () => true,
          () => false,
        )
      );
    }
  });

  await writePatient('امتلاء');
  await rana.getByText(/تعذّر حفظ المريض. بقي ما أدخلته كما هو/).waitFor();
  // Without `quotaSize`, the override ends and the usual quota is back. The form is still open
  // with its text, so pressing save once more is enough.
  await session.send('Storage.overrideQuotaForOrigin', { origin });
  await rana.getByTestId('form-save').click();
  await rana.getByText('امتلاء').waitFor();
  await hasArrived('امتلاء');
});

it('stops a first download for which the disk has no room, and goes on once it has', async () => {
  const page = await clinic.openDevice();
  await page.goto('/auth/sign-in');
  const session = await page.context().newCDPSession(page);
  const { origin } = new URL(page.url());
  await session.send('Browser.grantPermissions', { origin, permissions: ['durableStorage'] });
  // Signing in still works within 8,000,000 bytes, but the first download runs out of room.
  await session.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: 8_000_000 });
  await enterPassword(page, 'assistant@demo.quorvelane.test');
  await page.getByText('لا توجد مساحة كافية على هذا الجهاز').waitFor();
  expect(await page.evaluate(() => navigator.storage.persisted())).toBe(true);
  await session.send('Storage.overrideQuotaForOrigin', { origin });
  await page.getByRole('button', { name: 'إعادة المحاولة' }).click();
  await page.getByRole('heading', { name: 'المرضى' }).waitFor();
});

it('names the unsent changes that a broken database holds, and begins anew', async () => {
  // A route that is aborted would not do: it lets uploads through while the page is being left.
  await clinic.server.stop();
  // Written while the server is away, so the change waits on the device. The button seen below
  // proves that it is in the queue.
  await writePatient('زمرّدة');
  await rana.getByText('زمرّدة').waitFor();
  await rana.getByRole('button', { name: /بانتظار الإرسال/ }).waitFor();
  // The application has to be gone before the server returns, or it would send the waiting change
  // and leave nothing to warn about.
  await rana.goto('about:blank');
  await clinic.server.restart();
  // A page of the same origin without the application, which would hold the database open.
  await rana.goto('/auth/v1/.well-known/jwks.json');
  // Runs in the page. It overwrites the first 100,000 bytes of each `.db` file, where SQLite keeps
  // its header, and `keepExistingData` leaves the rest in place. The database is thus damaged, not
  // missing.
  const breakDatabase = async () => {
    const folder = await navigator.storage.getDirectory();
    for await (const entry of folder.values()) {
      if (!entry.name.endsWith('.db')) continue;
      const writable = await (entry as FileSystemFileHandle).createWritable({ keepExistingData: true });
      await writable.write({ type: 'write', position: 0, data: new Uint8Array(100_000).fill(7) });
      await writable.close();
    }
  };
  // The worker of the page before may hold the file for another moment.
  await vi.waitFor(() => rana.evaluate(breakDatabase));

  await rana.goto('/patients');
  await rana.getByText('تعذّر فتح البيانات المحفوظة على هذا الجهاز').waitFor();
  await rana.getByRole('button', { name: 'تسجيل الخروج' }).click();
  await rana.getByText(/لم يصل إلى الخادم بعد/).waitFor();
  await rana.getByRole('button', { name: 'مسح بيانات هذا الجهاز والخروج' }).click();
  await rana.getByTestId('welcome-sign-in').waitFor();
  await clinic.signInOn(rana, 'owner');
  // This patient had reached the server in the full-disk test, so it comes back with the new
  // download.
  await rana.getByText('امتلاء').waitFor();
});
