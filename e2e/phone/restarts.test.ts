/*
 * Follows unsaved and saved input through interruptions on one phone: a link that arrives while a
 * form is open, restarts with and without a network, and signing out. The steps build on each
 * other, as the patient saved offline is expected on the phone first and at the server only after
 * a restart with a network.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, openClinic } from '../support/clinic.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

it('keeps a half-filled form when a link comes, and all that was saved when the system ends the application', async () => {
  const phone = await clinic.openPhone('owner');
  const { rows } = clinic.server.services;
  const isStored = (first_name: string) => rows.find('patient_profiles', { first_name }).length > 0;

  await phone.press('add-patient-button');
  await phone.type('patient-first-name', 'سحابة');
  await phone.open('settings/about');
  await phone.sees('ستُفتح الصفحة المطلوبة بعد حفظ ما أدخلته');
  await phone.press('form-save');
  await phone.sees('رقم الإصدار');
  await expect.poll(() => isStored('سحابة')).toBe(true);

  await phone.restart({ hasNetwork: false });
  await phone.sees('سحابة');
  await phone.press('add-patient-button');
  await phone.type('patient-first-name', 'غائبة');
  await phone.press('form-save');
  await phone.leaves('patient-form');
  await phone.sees('غائبة');
  // Read once, without polling: the phone has no network, so a row at the server would be wrong at
  // any moment.
  expect(isStored('غائبة')).toBe(false);

  await phone.restart();
  await phone.sees('غائبة');
  await expect.poll(() => isStored('غائبة')).toBe(true);

  await phone.press('profile-button');
  await phone.press('تسجيل الخروج');
  await phone.sees('إنشاء حساب');
  // Without a network the phone has only its own storage to go by, so this shows that the sign-out
  // was kept there.
  await phone.restart({ hasNetwork: false });
  await phone.sees('إنشاء حساب');
  expect(clinic.faults).toEqual([]);
});
