/*
 * Fills in the phone's forms one after another for a single new patient: profile, treatment,
 * payment, appointment, document and task. Each form is saved and must close before the next is
 * opened, and the server's rows are compared once at the end. The two systems share a clinic, so
 * each uses its own patient name, and that name or the profile's id picks out its rows.
 */
import { fileURLToPath } from 'node:url';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, openClinic } from '../support/clinic.ts';

/**
 * Resolved against this module's own address, so the directory the tests are started from doesn't
 * matter.
 */
const PICTURE = fileURLToPath(new URL('../../apps/clinic/assets/icons/icon.png', import.meta.url));

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

it.each([
  { system: 'android', patient: 'دانة' },
  { system: 'ios', patient: 'مرجانة' },
] as const)('saves what is filled in and photographed on a phone with $system', async ({ system, patient }) => {
  const phone = await clinic.openPhone('owner', { system });
  // Waits until the given element has gone, so that the next press can't land on a form that is
  // still open. Any element of the form will do: the payment is recognised by its amount field.
  const save = async (form: string) => {
    await phone.press('form-save');
    await phone.leaves(form);
  };
  await phone.press('add-patient-button');
  await phone.type('patient-first-name', patient);
  await phone.type('patient-phone-0', '0944123456');
  await save('patient-form');
  await phone.press(patient);

  await phone.press('إضافة معالجة جديدة');
  await phone.press('treatment-amount');
  await phone.press('treatment-service');
  await phone.press('معاينة واستشارة');
  // The service brings its price, which gives way to the one that is typed.
  await phone.sees('دولار أمريكي');
  await phone.type('treatment-amount', '50');
  await save('treatment-form');

  await phone.press('patient-tab-transactions');
  // The treatment of 50 has no payment yet, so this reads 0 of 50; after the payment of 50 below
  // it must read 50 of 50.
  await phone.sees('المدفوع ٠ من ٥٠');
  await phone.press('take-payment-button');
  await phone.type('quick-payment-amount', '50');
  await save('quick-payment-amount');
  await phone.sees('المدفوع ٥٠ من ٥٠');

  await phone.press('موعد جديد');
  // The suggested times depend on when the test runs, so whichever suggestion carries a number is
  // accepted.
  await phone.press(/^start-suggestion-\d/);
  await save('appointment-form');

  // The picture must be laid ready before the press that asks for one. It then shows up under its
  // file name without the ending, which is the text awaited below.
  await phone.answer({ picked: [PICTURE] });
  await phone.press('patient-tab-documents');
  await phone.press('التقاط صورة');
  await phone.sees('icon');

  await phone.press('tab-tasks');
  await phone.press('مهمة جديدة');
  await phone.type('task-name', `الاتصال بـ${patient}`);
  await phone.press('حفظ');
  await phone.leaves('task-form');

  const { rows } = clinic.server.services;
  // Reads everything anew at each poll. Until the profile has arrived there is no id to search by,
  // so the lists don't match yet and the poll goes on. The task isn't tied to the patient's id and
  // is found by its description.
  const stored = () => {
    const [profile] = rows.find('patient_profiles', { first_name: patient });
    const ofPatient = { patient_profile_id: profile?.id ?? '' };
    return {
      treatments: rows.find('treatments', ofPatient).map(({ amount }) => amount),
      payments: rows.find('transactions', ofPatient).map(({ amount }) => amount),
      appointments: rows.find('patient_appointments', ofPatient).length,
      documents: rows.find('patient_documents', ofPatient).map(({ upload_status }) => upload_status),
      tasks: rows.find('todos', { description: `الاتصال بـ${patient}` }).length,
    };
  };
  await expect
    .poll(stored)
    .toEqual({ treatments: [50], payments: [50], appointments: 1, documents: ['succeeded'], tasks: 1 });
  expect(clinic.faults).toEqual([]);
});
