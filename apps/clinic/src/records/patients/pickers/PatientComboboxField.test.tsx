import { screen, within } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { configureFts } from '#/library/data/search/configureFts';
import { createLogger } from '#/library/logging/createLogger';
import { openPickerField } from '#test/openPickerField';
import { openTestClinic } from '#test/openTestClinic';
import { PatientComboboxField } from './PatientComboboxField';

vi.mock('@legendapp/list/react-native', () => import('#test/legendList'));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  await configureFts(clinic);
});
afterEach(() => clinic.close());

it('shows the file numbers of namesakes, in the list and in the field', async () => {
  const add = (id: string, first_name: string, org_local_id: string) =>
    clinic.insert('patient_profiles', { id, first_name, org_local_id, organization_id: 'clinic' });
  await add('one', 'محمد الخطيب', '25857');
  await add('other', 'محمّد خطيب', '1093');
  await add('only', 'محمد العلي', '77');
  const field = (
    <PatientComboboxField<{ patient: string }>
      name="patient"
      organizationId="clinic"
      logger={createLogger('test')}
      testID="patient"
    />
  );
  const { find, saved } = await openPickerField(clinic, 'patient', field, { patient: 'other' });
  await within(screen.getByTestId('patient')).findByText(/1093/);
  await find('محمد');
  const row = await screen.findByTestId('patient-option-one');
  await within(row).findByText(/25857/);
  expect(screen.getByTestId('patient-option-only').textContent).toBe('محمد العلي');
  row.click();
  await within(screen.getByTestId('patient')).findByText(/25857/);
  expect(await saved()).toEqual({ patient: 'one' });
});
