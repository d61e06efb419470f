import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, openClinic } from './support/clinic.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

it('keeps a patient who was added without the server, and brings her to the colleagues later', async () => {
  const [rana, huda] = await Promise.all([clinic.signIn('owner'), clinic.signIn('assistant')]);
  // The files of the application are kept in the background.
  await rana.waitForFunction(async () => Boolean(await caches.match('/index.html')));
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
  await huda.getByText('ثريّا الغائبة').waitFor({ timeout: 40_000 });
  await rana.getByRole('button', { name: 'بانتظار الإرسال' }).waitFor({ state: 'detached' });
  expect(clinic.faults).toEqual([]);
});
