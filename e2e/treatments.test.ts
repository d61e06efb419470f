import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, openClinic } from './support/clinic.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

it('records a treatment on the patient’s page, whose price an assistant never sees', async () => {
  const rana = await clinic.signIn('owner', { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true });
  await rana.getByTestId('add-patient-button').click();
  await rana.getByTestId('patient-first-name').fill('زمرّدة');
  await rana.getByTestId('form-save').click();
  await rana.getByTestId('patient-form').waitFor({ state: 'detached' });
  await rana.getByText('زمرّدة').click();

  await rana.getByTestId('add-first-treatment').click();
  await rana.getByTestId('treatment-service').click();
  await rana.getByRole('option', { name: 'تاج زيركون' }).click();
  await rana.getByTestId('treatment-amount').fill('٢٨٠');
  await rana.getByTestId('form-save').click();
  await rana.getByTestId('treatment-form').waitFor({ state: 'detached' });
  await rana.getByText('غير مدفوعة').waitFor();

  await rana.getByRole('button', { name: 'حالة المعالجة: جارية' }).click();
  await rana.getByRole('option', { name: 'منتهية' }).click();
  await rana.getByRole('button', { name: 'حالة المعالجة: منتهية' }).waitFor();

  await rana.getByRole('button', { name: 'تاج زيركون' }).click();
  await rana.getByTestId('treatment-notes').fill('لون A2');
  await rana.getByTestId('form-save').click();
  await rana.getByTestId('treatment-form').waitFor({ state: 'detached' });

  const { rows } = clinic.server.services;
  const find = () => rows.find('treatments', { notes: 'لون A2' })[0];
  await expect.poll(find).toMatchObject({ amount: 280 });

  const huda = await clinic.signIn('assistant');
  await huda.goto(`/patients/${find()?.patient_profile_id}`);
  await huda.getByText('تاج زيركون').waitFor();
  await huda.getByText('منتهية').waitFor();
  expect(await huda.getByTestId(`treatment-row-${find()?.id}`).innerText()).not.toMatch(/٢٨٠|مدفوع/);
  expect(await huda.getByRole('button', { name: 'تاج زيركون' }).count()).toBe(0);
  expect(clinic.faults).toEqual([]);
});
