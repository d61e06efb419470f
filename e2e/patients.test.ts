/*
 * Checks what two members of a clinic see of each other's changes to a patient: archiving and
 * bringing back in one test, editing at the same time in the other. Each test signs both in and
 * brings them to the same patient before anything is changed there, so that later changes must
 * reach a page that is already open. The server's rows supply the patients to start from and
 * confirm what was saved in the end.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, openClinic } from './support/clinic.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

/**
 * The condition becomes part of the SQL and can use `p` for the patient and `o` for the clinic. If
 * nothing matches, there is no row, and reading its id throws.
 */
const patientOf = (condition: string) => {
  const { sqlite } = clinic.server.services.store;
  const row = sqlite
    .prepare(
      `select p.id from patient_profiles p join organizations o on o.id = p.organization_id where ${condition} limit 1`,
    )
    .get();
  return (row as { id: string }).id;
};
const open = (page: Page, patientId: string) => page.goto(`/patients/${patientId}`);

it('archives a patient, lets nothing of the patient be changed then, and brings the patient back', async () => {
  const rana = await clinic.signIn('owner');
  const huda = await clinic.signIn('assistant', { viewport: { width: 390, height: 844 } });
  const id = patientOf("o.name = 'عيادة الياسمين' and archived_at is null");
  await Promise.all([open(rana, id), open(huda, id)]);
  // The button has to be seen first, or its absence later would prove nothing.
  await huda.getByTestId('patient-edit').waitFor();

  await rana.getByTestId('treatment-status').first().waitFor();
  await rana.getByTestId('patient-archive').click();
  await rana.getByTestId('question-dialog').getByRole('button', { name: 'أرشفة' }).click();
  await rana.getByTestId('patient-unarchive').waitFor();
  await rana.getByTestId('patient-edit').waitFor({ state: 'detached' });
  await rana.getByTestId('add-treatment-button').waitFor({ state: 'detached' });
  // `count` doesn't wait, so it comes after the waits that show the page as archived.
  expect(await rana.getByTestId('treatment-status').count()).toBe(0);
  // A colleague has the page open.
  await huda.getByTestId('patient-unarchive').waitFor();
  await huda.getByTestId('patient-edit').waitFor({ state: 'detached' });

  await rana.goto('/patients?archived=true');
  await rana.getByTestId(`patient-row-ellipsis-${id}`).click();
  // Shows that the menu is drawn, so that the missing edit entry is really left out.
  await rana.getByTestId('patient-action-unarchive').waitFor();
  expect(await rana.getByTestId('patient-action-edit').count()).toBe(0);
  await rana.getByTestId('patient-action-unarchive').click();
  await rana.getByTestId(`patient-row-${id}`).waitFor({ state: 'detached' });
  await huda.getByTestId('patient-edit').waitFor();
  await huda.getByRole('button', { name: 'رجوع' }).click();
  await huda.waitForURL('**/patients');

  // A patient of another clinic is answered as one who doesn't exist.
  await open(rana, patientOf("o.name = 'عيادة النور'"));
  await rana.getByTestId('patient-not-found').waitFor();
  expect(clinic.faults).toEqual([]);
});

it('adds a patient with a label made on the spot, and lets two people edit the patient at once', async () => {
  const rana = await clinic.signIn('owner');
  await rana.getByTestId('add-patient-button').click();
  await rana.getByTestId('patient-first-name').fill(' زمرّدة ');
  // Two numbers in one field, the first in Arabic digits with spaces, and a slash between them.
  // They are to be stored apart, with +963 in place of the leading zero: 0933765432 becomes
  // +963933765432.
  await rana.getByTestId('patient-phone-0').fill('٠٩٤٤ ١٢٣ ٤٥٦ / 0933765432');
  await rana.getByTestId('patient-labels').click();
  await rana.getByTestId('patient-labels-search').fill('تبييض');
  await rana.getByRole('option', { name: 'إضافة وسم جديد باسم "تبييض"' }).click();
  await rana.getByRole('button', { name: 'إزالة تبييض' }).waitFor();
  await rana.getByTestId('form-save').click();
  await rana.getByTestId('patient-form').waitFor({ state: 'detached' });

  const { rows } = clinic.server.services;
  // Looks for the name without the spaces typed around it, so it finds nothing unless they were
  // trimmed.
  const find = () => rows.find('patient_profiles', { first_name: 'زمرّدة' })[0];
  await expect.poll(find).toBeTruthy();
  const id = find()?.id ?? '';
  const huda = await clinic.signIn('assistant');
  // Both forms are open before either is saved, so neither holds what the other is about to write.
  for (const page of [rana, huda]) {
    await open(page, id);
    await page.getByText('تبييض').waitFor();
    await page.getByTestId('patient-edit').click();
  }
  await rana.getByTestId('patient-address').fill('حلب');
  await huda.getByTestId('patient-note').fill('حسّاسية');
  for (const page of [rana, huda]) {
    await page.getByTestId('form-save').click();
    await page.getByTestId('patient-form').waitFor({ state: 'detached' });
  }
  // Only holds if a save leaves fields alone that its form didn't change. Otherwise the later save
  // would put back the old value of the other's field.
  await expect.poll(find).toMatchObject({ address: 'حلب', note: 'حسّاسية' });
  expect(rows.find('patient_phone_numbers', { patient_profile_id: id }).map(({ value }) => value)).toEqual(
    expect.arrayContaining(['+963944123456', '+963933765432']),
  );
  expect(clinic.faults).toEqual([]);
});
