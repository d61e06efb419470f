/*
 * Runs the filter hook in a rendered component on a test clinic's database, and checks which
 * shared services it offers before and after the clinic's setting changes. The component copies
 * the latest keys to a module variable, which the test polls.
 */
import { waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { useTreatmentTypeFilterOptions } from './useTreatmentTypeFilterOptions';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  await clinic.insert('organizations', { id: 'clinic', show_public_treatment_types: 0 });
  // 'priced' stays on offer through its customization row, and 'done' through a treatment of this
  // clinic's patient. The patient of 'done elsewhere' belongs to another organization, so it is
  // hidden just like 'shared'.
  await clinic.insert(
    'treatment_types',
    { id: 'own', name: 'حشوة', organization_id: 'clinic' },
    ...['shared', 'done', 'done elsewhere', 'priced'].map((id) => ({ id, name: 'حشوة', organization_id: null })),
  );
  await clinic.insert('treatment_type_organization_customizations', {
    id: 'price',
    treatment_type_id: 'priced',
    organization_id: 'clinic',
    amount: 30,
  });
  await clinic.insert(
    'patient_profiles',
    { id: 'patient', organization_id: 'clinic' },
    { id: 'stranger', organization_id: 'other' },
  );
  await clinic.insert(
    'treatments',
    { id: 'one', patient_profile_id: 'patient', treatment_type_id: 'done' },
    { id: 'two', patient_profile_id: 'stranger', treatment_type_id: 'done elsewhere' },
  );
});
afterEach(() => clinic.close());

let keys: string[];
const Filter = () => {
  keys = useTreatmentTypeFilterOptions([]).items.map(({ key }) => key);
  return null;
};

it('offers no shared services that the clinic hides, but for those that it has done', async () => {
  await clinic.show(<Filter />);
  await waitFor(() => expect(keys.toSorted()).toEqual(['done', 'own', 'priced']));
  // With the setting at 1, is_hidden is 0 for every row, so all five come back.
  await clinic.db.updateTable('organizations').set({ show_public_treatment_types: 1 }).execute();
  await clinic.sync();
  await waitFor(() => expect(keys.toSorted()).toEqual(['done', 'done elsewhere', 'own', 'priced', 'shared']));
});
