/*
 * Signs a phone out from the owner's computer while a change that couldn't be sent waits on it,
 * then checks that the change reaches the server once the owner signs in there again. The steps
 * build on each other: uploads are blocked before the change is made, the app is cached before the
 * server stops, and the block is lifted before the new sign-in.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { ANDROID_PHONE } from './support/androidPhone.ts';
import { type Clinic, DESKTOP, openClinic } from './support/clinic.ts';
import { dataSystemOf } from './support/dataSystemOf.ts';
import { waitForAppCache } from './support/waitForAppCache.ts';

let clinic: Clinic;
let computer: Page;
beforeAll(async () => {
  clinic = await openClinic();
  computer = await clinic.signIn('owner', DESKTOP);
});
afterAll(() => clinic.close());

/**
 * Matches a `sync.` procedure anywhere after `/trpc/`, also behind others in a joined path:
 * `/trpc/a.b,sync.c` matches, `/trpc/resync.c` doesn't.
 */
const UPLOADS = /\/trpc\/.*\bsync\./;
const rowOf = (name: string) => computer.getByTestId('signed-in-device').filter({ hasText: name });

/** Changes a patient on a device that can't send it. */
const renameInVain = async (page: Page) => {
  await page.context().route(UPLOADS, (route) => route.abort());
  const system = await dataSystemOf(page);
  // `min(id)` gives one row even for an empty table, with a null id; the update below would then
  // match no patient.
  const [patient] = await system.evaluate(({ powersync }) =>
    powersync.getAll<{ id: string }>('select min(id) as id from patient_profiles'),
  );
  const id = patient?.id ?? '';
  await system.evaluate(
    ({ powersync }, id) => powersync.execute("update patient_profiles set first_name = 'منتظر' where id = ?", [id]),
    id,
  );
  return id;
};

it('signs a lost phone out at once, and sends what waited there when its owner has it back', async () => {
  const phone = await clinic.firstSignIn('owner', ANDROID_PHONE);
  const tab = await phone.context().newPage();
  await tab.goto('/patients');
  await tab.getByTestId('patients').waitFor();
  const patientId = await renameInVain(phone);
  await waitForAppCache(phone);

  await computer.goto('/settings/linked-devices');
  await rowOf('Chrome على Android').getByTestId('signed-in-device-menu').click();
  await computer.getByRole('menuitem', { name: 'تسجيل الخروج' }).click();
  await computer.getByRole('button', { name: 'تسجيل الخروج', exact: true }).click();
  for (const page of [phone, tab]) await page.getByTestId('session-unavailable-sign-in').waitFor();
  await rowOf('Chrome على Android').waitFor({ state: 'detached' });

  await clinic.server.stop();
  // With the server stopped, the reload has to come from the app's cache, and the sign-out has to
  // be known on the device itself.
  for (const page of [phone, tab]) {
    await page.reload();
    await page.getByTestId('welcome-sign-in').waitFor();
  }
  await clinic.server.restart();
  await phone.context().unroute(UPLOADS);
  await clinic.signInOn(phone, 'owner');
  const nameOnServer = () => clinic.server.services.rows.read('patient_profiles', patientId)?.first_name;
  await expect.poll(nameOnServer).toBe('منتظر');
  // The browser itself reports that the phone's calls were refused.
  expect(clinic.faults.filter((fault) => !/status of 40[13]/.test(fault))).toEqual([]);
});
