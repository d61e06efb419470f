import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, enterPassword, openClinic } from './support/clinic.ts';
import { expireToken } from './support/expireToken.ts';
import { waitForAppCache } from './support/waitForAppCache.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

it('keeps a patient who was added without the server, and brings her to the colleagues later', async () => {
  const [rana, huda] = await Promise.all([clinic.signIn('owner'), clinic.signIn('assistant')]);
  // The files of the application are cached in the background.
  await waitForAppCache(rana);
  await clinic.server.stop();

  await rana.getByRole('button', { name: 'إضافة مريض' }).click();
  await rana.getByLabel('الاسم الأول').fill('ثريّا');
  await rana.getByLabel('الكنية').fill('الغائبة');
  await rana.getByRole('button', { name: 'حفظ' }).click();
  await rana.getByText('ثريّا الغائبة').waitFor();
  await rana.getByRole('button', { name: 'تغيير واحد بانتظار الإرسال' }).waitFor();

  await rana.reload();
  await rana.getByText('ثريّا الغائبة').waitFor();
  expect(await huda.getByText('ثريّا الغائبة').count()).toBe(0);

  await clinic.server.restart();
  await huda.getByText('ثريّا الغائبة').waitFor();
  await rana.getByRole('button', { name: 'بانتظار الإرسال' }).waitFor({ state: 'detached' });
  expect(clinic.faults).toEqual([]);
});

it('loads by itself, once the server is back, what only the server can answer', async () => {
  const rana = await clinic.signIn('owner');
  await waitForAppCache(rana);
  await clinic.server.stop();
  await rana.goto('/invite');
  await rana.getByText('تعذّر البحث عن دعواتك').waitFor();
  await clinic.server.restart();
  await rana.getByTestId('no-invites').waitFor();
  expect(clinic.faults).toEqual([]);
});

it('brings the clinic to a new device before the files with which it opens offline', async () => {
  const rana = await clinic.openDevice();
  let letThrough = () => {};
  const isFree = new Promise<void>((resolve) => {
    letThrough = resolve;
  });
  await rana.route(/powersync\.credentials/, async (route) => {
    await isFree;
    await route.continue();
  });
  const askedByWorker: string[] = [];
  rana.context().on('request', (request) => request.serviceWorker() && askedByWorker.push(request.url()));
  await rana.goto('/auth/sign-in');
  await enterPassword(rana, 'owner@demo.quorvelane.test');
  await rana.getByTestId('pre-init-state').waitFor();
  // As long as a fast line would take to bring all of them.
  await rana.waitForTimeout(1000);
  expect(askedByWorker).toEqual([]);

  letThrough();
  await rana.getByRole('heading', { name: 'المرضى' }).waitFor();
  await waitForAppCache(rana);
  await clinic.server.stop();
  await rana.reload();
  await rana.getByRole('heading', { name: 'المرضى' }).waitFor();
  await clinic.server.restart();
  expect(clinic.faults).toEqual([]);
});

it('asks people to sign in again after their session ended, and then sends what waited', async () => {
  const huda = await clinic.signIn('assistant');
  await waitForAppCache(huda);
  await clinic.server.stop();
  await huda.getByRole('button', { name: 'إضافة مريض' }).click();
  await huda.getByLabel('الاسم الأول').fill('سحابة');
  await huda.getByRole('button', { name: 'حفظ' }).click();
  await huda.getByText('سحابة', { exact: true }).waitFor();
  await expireToken(huda);
  // Without a network, an expired session still opens the clinic.
  await huda.reload();
  await huda.getByText('سحابة', { exact: true }).waitFor();
  await huda.goto('about:blank');

  await clinic.server.restart();
  const { rows } = clinic.server.services;
  clinic.endSessions();
  await huda.goto('/tasks');
  await huda.getByTestId('session-unavailable-sign-in').click();
  await enterPassword(huda, 'assistant@demo.quorvelane.test');
  await huda.getByRole('heading', { name: 'المهام', exact: true }).waitFor();
  await huda.getByTestId('tab-patients').click();
  await huda.getByText('سحابة', { exact: true }).waitFor();
  await expect.poll(() => rows.find('patient_profiles', { first_name: 'سحابة' }).length).toBe(1);
  expect(await huda.getByTestId('profile-button').count()).toBe(1);
  // The browser itself reports that the server refused the session.
  expect(clinic.faults.filter((fault) => !/status of 40\d/.test(fault))).toEqual([]);
});
