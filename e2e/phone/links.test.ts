/*
 * Checks that an address asked for while signed out is still opened after signing in. It does so
 * twice: first with a link that starts the application, then with a page opened while the
 * application already shows its welcome. Signing out in between brings the phone back to the same
 * starting point.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, openClinic, PASSWORD } from '../support/clinic.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

it('opens the page of a link once its user has signed in', async () => {
  const [patient] = clinic.server.services.rows.find('patient_profiles', { first_name: 'جورج', last_name: 'منصور' });
  const page = `patients/${patient?.id}/documents`;
  const phone = await clinic.openPhone('owner');
  const signOut = async () => {
    await phone.press('profile-button');
    await phone.press('تسجيل الخروج');
    // Sign-out must be complete before a restart, or the application could come back with its user
    // still signed in.
    await phone.sees('إنشاء حساب');
  };
  const signIn = async () => {
    await phone.press('تسجيل الدخول');
    await phone.type('email-or-phone-input', 'owner@demo.quorvelane.test');
    await phone.type('password-input', PASSWORD);
    await phone.press('sign-in-button');
  };
  await signOut();
  await phone.restart({ link: `quorvelane:///${page}` });
  await signIn();
  await phone.sees('إضافة ملفات');
  await signOut();
  // This time it starts without a link, so the page can only come from the address opened
  // afterwards.
  await phone.restart();
  await phone.sees('إنشاء حساب');
  await phone.open(page);
  await signIn();
  await phone.sees('إضافة ملفات');
  expect(clinic.faults).toEqual([]);
});
