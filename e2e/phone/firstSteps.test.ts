/*
 * Leads a new account on android and on ios from sign-up through the onboarding steps to a first
 * saved patient, entirely through the phone's screen. The server's rows are read only at the end,
 * to show that what was chosen on the phone also arrived there. Both cases run against the one
 * clinic server opened before them, so each signs up with its own address and founds an
 * organization under its own name, by which its rows are found.
 */
import { setTimeout } from 'node:timers/promises';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, openClinic } from '../support/clinic.ts';
import { DOUBLE_TAP_MS } from '../support/doubleTap.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

it.each([
  { system: 'android', name: 'عيادة الغار' },
  { system: 'ios', name: 'عيادة السنديان' },
] as const)('leads from a new account to the first patient on a phone with $system', async ({ system, name }) => {
  const phone = await clinic.openNewPhone({ system });
  const email = `${system}@example.test`;
  await phone.press('إنشاء حساب');
  await phone.type('email-or-phone-input', email);
  await phone.type('new-password-input', 'first-password');
  await phone.type('confirm-password-input', 'first-password');
  await phone.press('sign-up-button');
  await phone.type('otp-input', await clinic.readCode(email));
  await phone.press('verify-otp-button');

  /** Goes on from the step that shows this text. */
  const goOnFrom = async (text: string) => {
    // Seeing the step's text first makes sure the former step has gone, since every step is left
    // through a button with the same id.
    await phone.sees(text);
    // Lets the double-tap interval pass, so that this press can't be taken together with the one
    // on the step before.
    await setTimeout(DOUBLE_TAP_MS);
    await phone.press('onboarding-next');
  };
  await phone.press('onboarding-start-own');
  await goOnFrom('كيف تريد أن تبدأ؟');
  await phone.type('onboarding-first-name', 'لينا');
  await phone.type('onboarding-last-name', 'حداد');
  await goOnFrom('لنبدأ ببعض المعلومات الأساسية');
  await goOnFrom('اللون الأساسي');
  await phone.type('onboarding-clinic-name', name);
  await phone.press('onboarding-city');
  await phone.press('دمشق');
  await goOnFrom('معلومات العيادة');
  await phone.press('دولار أمريكي');
  await goOnFrom('العملات');
  await goOnFrom('متى تعمل العيادة؟');
  await phone.press('تنظيف وتلميع');
  await goOnFrom('ما الخدمات التي تقدّمها؟');
  await goOnFrom('تجهيزات العيادة');
  await goOnFrom('امسح رمز QR من جهاز آخر');
  await phone.press('الذهاب إلى التطبيق');
  await phone.sees('لم تُضِف أي مريض بعدُ');
  await phone.press('إضافة مريض جديد');
  await phone.type('patient-first-name', 'سلمى');
  await phone.press('form-save');
  await phone.leaves('patient-form');
  await phone.sees('سلمى');

  const { rows } = clinic.server.services;
  // The name differs between the two systems, so exactly one organization must match even after
  // the other case has run.
  const founded = rows.find('organizations', { name }).map(({ id: organization_id }) => organization_id);
  expect(founded).toHaveLength(1);
  const [organization_id = ''] = founded;
  const stored = () => ({
    currencies: rows.find('organization_preferences', { organization_id }).map((row) => row.enabled_currencies),
    services: rows.find('treatment_types', { organization_id }).length,
    patients: rows.find('patient_profiles', { organization_id }).map(({ first_name }) => first_name),
  });
  // Polled because the phone shows the patient before the rows need to be at the server. The
  // currencies are stored as JSON text, hence the string with brackets inside the array; the
  // single service is the one pressed during onboarding.
  await expect.poll(stored).toEqual({ currencies: ['["SYP_adjusted2026"]'], services: 1, patients: ['سلمى'] });
  expect(clinic.faults).toEqual([]);
});
