/*
 * Fills a form in on a tablet while the server is stopped, and reads it on the reception's
 * computer afterwards. The setup stores a patient and a template with a question of each kind that
 * is tested. The server comes back once in between, so that a colleague's correction reaches the
 * open form, which must not cost the answers already typed. Lastly the desk's page is reloaded
 * with the form open, and left with the browser's back button.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, openClinic } from './support/clinic.ts';
import { waitForAppCache } from './support/waitForAppCache.ts';

const option = (display: string) => ({ valueCoding: { code: `code of ${display}`, display } });
/**
 * One question for each type of answer. Just the occupation is required, and the birth date is
 * read-only because it comes from the patient's profile.
 */
const QUESTIONS = [
  {
    linkId: 'patient-info',
    type: 'group',
    readOnly: true,
    item: [{ linkId: 'patient-date-of-birth', type: 'date', text: 'تاريخ الميلاد', readOnly: true }],
  },
  { linkId: 'q-work', type: 'string', text: 'المهنة', required: true },
  { linkId: 'q-complaint', type: 'text', text: 'الشكوى' },
  { linkId: 'q-pregnant', type: 'boolean', text: 'هل من حمل؟' },
  { linkId: 'q-medicines', type: 'integer', text: 'كم دواءً يوميًا؟' },
  { linkId: 'q-weight', type: 'decimal', text: 'الوزن' },
  { linkId: 'q-visit', type: 'date', text: 'آخر زيارة' },
  { linkId: 'q-meal', type: 'dateTime', text: 'آخر وجبة' },
  { linkId: 'q-smoking', type: 'choice', text: 'التدخين', answerOption: ['أبدًا', 'أحيانًا'].map(option) },
  { linkId: 'q-allergy', type: 'open-choice', text: 'الحساسية', answerOption: [option('بنسلين')] },
];

let clinic: Clinic;
let patientId: string;
let tablet: Page;
let desk: Page;
beforeAll(async () => {
  clinic = await openClinic();
  const { organization_id } = clinic.memberOf('doctor');
  const now = new Date().toISOString();
  const times = { created_at: now, updated_at: now };
  const patient = { organization_id, first_name: 'ثريّا', date_of_birth: '1990-03-05', ...times };
  patientId = clinic.add('patient_profiles', patient);
  const template = { organization_id, name: 'زيارة أولى', type: 'patient', ...times };
  // The inner call runs first, as the version needs the template's id. The questions are stored as
  // JSON text.
  clinic.add('form_template_versions', {
    form_template_id: clinic.add('form_templates', template),
    questionnaire_json: JSON.stringify({ resourceType: 'Questionnaire', title: 'زيارة أولى', item: QUESTIONS }),
    created_at: now,
  });
  [tablet, desk] = await Promise.all([
    clinic.signIn('assistant', { viewport: { width: 820, height: 1180 } }),
    clinic.signIn('owner', DESKTOP),
  ]);
});
afterAll(() => clinic.close());

it('keeps all answers that a patient gives on a tablet without a network', async () => {
  await tablet.goto(`/patients/${patientId}/documents`);
  await tablet.getByTestId('fill-new-form').waitFor();
  // The form is opened after the server has stopped, so the page and the application must be on
  // the tablet by then.
  await waitForAppCache(tablet);
  await clinic.server.stop();

  await tablet.getByTestId('fill-new-form').click();
  await tablet.getByRole('menuitem', { name: 'زيارة أولى' }).click();
  const form = tablet.getByTestId('filled-form');
  await form.getByLabel('الشكوى').fill('ألم عند المضغ');
  await form.getByText('لا', { exact: true }).click();
  // Typed with Arabic digits; the stored answer must nevertheless be the number 3, which is
  // checked in the JSON at the end.
  await form.getByLabel('كم دواءً يوميًا؟').fill('٣');
  await form.getByLabel('الوزن').fill('٦٢٫٥');

  // A colleague corrects the birth date meanwhile.
  await clinic.server.restart();
  const stored = clinic.server.services.rows.read('patient_profiles', patientId);
  // The stored row is spread in first, so that everything except the birth date is written back
  // unchanged.
  clinic.write('patient_profiles', patientId, { ...stored, date_of_birth: '1991-03-05' });
  // The correction must show in the form before the server stops again, or it would not arrive
  // until the end.
  await form.getByText(/١٩٩١/).waitFor();
  await clinic.server.stop();

  // The day comes first: this is 5 March 2024.
  await form.getByLabel('آخر زيارة').fill('5/3/2024');
  await form.getByLabel('آخر وجبة').fill('6/3/2024 9:30');
  await form.getByText('أحيانًا').click();
  // Choosing "other" brings up the field for an answer that the template doesn't list.
  await form.getByText('أخرى').click();
  await form.getByPlaceholder('أدخل إجابتك').fill('لاتكس');
  // The patient is called in before the required question is answered, and goes on afterwards.
  await form.getByTestId('form-save').click();
  await tablet.getByRole('button', { name: /زيارة أولى.*قيد التعبئة/ }).click();
  await form.getByLabel('المهنة').fill('معلّمة');
  await form.getByTestId('form-save').click();
  // With the occupation filled in, the same form is listed as complete and can be finalized.
  await tablet.getByRole('button', { name: /زيارة أولى.*مكتمل/ }).click();
  await form.getByTestId('finalize-filled-form').click();
  await form.getByTestId('close-filled-form').click();
  await form.waitFor({ state: 'detached' });

  await clinic.server.restart();
  await desk.goto(`/patients/${patientId}/documents`);
  await desk.getByRole('button', { name: /زيارة أولى.*مكتمل/ }).click();
  const read = desk.getByTestId('filled-form');
  // The open form must come back after a reload.
  await desk.reload();
  await read.getByTestId('close-filled-form').waitFor();
  const [sent] = clinic.server.services.rows.find('filled_forms', { patient_profile_id: patientId });
  // Looks at what the server got, since the page's text alone wouldn't tell a number from the
  // digits typed.
  expect(sent?.response_json).toContain('"valueInteger":3');
  const text = await read.innerText();
  for (const answer of ['١٩٩١', 'معلّمة', 'ألم عند المضغ', '٦٢٫٥', '٢٠٢٤', '٩:٣٠', 'أحيانًا', 'لاتكس'])
    expect(text).toContain(answer);
  await desk.goBack();
  await read.waitFor({ state: 'detached' });
  // Going back closes the form and must leave no query in the address.
  expect(new URL(desk.url()).search).toBe('');
  expect(clinic.faults).toEqual([]);
});
