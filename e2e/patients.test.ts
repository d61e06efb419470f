import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, openClinic } from './support/clinic.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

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
  await huda.getByTestId('patient-edit').waitFor();

  await rana.getByTestId('patient-archive').click();
  await rana.getByRole('button', { name: 'أرشفة', exact: true }).click();
  await rana.getByTestId('patient-unarchive').waitFor();
  expect(await rana.getByTestId('patient-edit').count()).toBe(0);
  // A colleague has the page open.
  await huda.getByTestId('patient-unarchive').waitFor();
  expect(await huda.getByTestId('patient-edit').count()).toBe(0);

  await huda.getByTestId('patient-unarchive').click();
  await rana.getByTestId('patient-edit').waitFor();
  await huda.getByRole('button', { name: 'رجوع' }).click();
  await huda.waitForURL('**/patients');

  await open(rana, patientOf("o.name = 'عيادة النور'"));
  await rana.getByTestId('patient-not-found').waitFor();
  expect(clinic.faults).toEqual([]);
});
