/*
 * Applies one percentage discount to two of a patient's three treatments on an owner's phone. The
 * result is followed from the preview in the form to the server's rows, and then to a colleague's
 * page that was open all along. The third treatment, in another currency, shows that mixed choices
 * are reported and that unchosen prices stay.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, openClinic, PHONE } from './support/clinic.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

it('lowers the prices of several treatments at once, and shows the new ones to a colleague', async () => {
  const { services } = clinic.server;
  const { id: doctorId, organization_id } = clinic.memberOf('doctor');
  const since = new Date().toISOString();
  const times = { created_at: since, updated_at: since };
  const patientId = clinic.add('patient_profiles', { organization_id, first_name: 'زمرّدة', ...times });
  const add = (amount: number, currency: string) =>
    clinic.add('treatments', {
      patient_profile_id: patientId,
      treatment_type_id: services.rows.find('treatment_types', {})[0]?.id,
      amount,
      currency,
      assigned_organization_member_id: doctorId,
      ...times,
    });
  const [first, second, inPounds] = [add(100, 'USD'), add(59.99, 'USD'), add(75_000, 'SYP')];

  const [rana, samer] = await Promise.all([clinic.signIn('owner', PHONE), clinic.signIn('doctor')]);
  await Promise.all([rana, samer].map((page) => page.goto(`/patients/${patientId}`)));
  const row = (id: string) => rana.getByTestId(`treatment-row-${id}`);
  // The menu button stands beside the row and not in it, hence the step up to the parent.
  await row(first).locator('..').getByTestId('treatment-row-menu').click();
  await rana.getByTestId('treatment-row-menu-select').click();
  await row(inPounds).getByRole('checkbox').click();
  // A discount of both would be one of dollars and pounds.
  await rana.getByText('بعملات مختلفة').waitFor();
  // A second click takes the pounds out of the choice again, leaving room for the other treatment
  // in dollars.
  await row(inPounds).getByRole('checkbox').click();
  await row(second).getByRole('checkbox').click();
  await rana.getByTestId('apply-discount').click();
  await rana.getByTestId('discount-type').click();
  await rana.getByRole('option', { name: 'نسبة الخصم' }).click();
  await rana.getByTestId('discount-value').fill('١٥');
  // 100 and 59.99 make 159.99, and less 15 percent that is 135.9915, shown as 135.99 in Arabic
  // digits.
  await expect.poll(() => rana.getByTestId('discount-totalAfter').inputValue()).toBe('١٣٥٫٩٩');
  await rana.getByTestId('form-save').click();
  await rana.getByTestId('discount-form').waitFor({ state: 'detached' });
  await rana.getByTestId('patient-treatments-search').waitFor();

  const amounts = () => [first, second, inPounds].map((id) => services.rows.read('treatments', id)?.amount);
  // Each price is lowered and rounded by itself: 100 becomes 85, and 59.99 becomes 50.9915, so
  // 50.99. Together they give the 135.99 of the form.
  await expect.poll(amounts).toEqual([85, 50.99, 75_000]);
  const discounts = services.rows.find('treatment_discounts', { type: 'ratio', value: 15 });
  // Each treatment has a discount row of its own. Both sides are sorted because the order of the
  // rows doesn't matter.
  expect(discounts.map(({ treatment_id }) => treatment_id).sort()).toEqual([first, second].sort());
  await samer.getByTestId(`treatment-row-${second}`).getByText('٥٠٫٩٩').waitFor();
  expect(clinic.faults).toEqual([]);
});
