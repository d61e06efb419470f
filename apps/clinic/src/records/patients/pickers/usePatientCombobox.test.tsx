/*
 * Runs the picker's hook in a small component and checks which patients it lists and how it names
 * one by key. The patients differ in archive state and organization, so each rule has somebody to
 * leave out.
 */
import { act, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { configureFts } from '#/library/data/search/configureFts';
import { openTestClinic } from '#test/openTestClinic';
import { usePatientCombobox } from './usePatientCombobox';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  await configureFts(clinic);
  const add = (id: string, first_name: string, last_name: string | null, more = {}) =>
    clinic.db
      .insertInto('patient_profiles')
      .values({ id, first_name, last_name, organization_id: 'clinic', ...more } as never)
      .execute();
  await add('samer', 'سامر', null);
  await add('amal', 'أمل', 'الحلبي');
  // Both this patient and the next are archived, but only the next is passed as keepPatientId.
  await add('gone', 'أمل', 'القديمة', { archived_at: '2026-01-01T00:00:00.000Z' });
  await add('kept', 'أمل', 'المؤرشفة', { archived_at: '2026-01-01T00:00:00.000Z' });
  await add('elsewhere', 'أمل', 'البعيدة', { organization_id: 'other' });
});
afterEach(() => clinic.close());

let list: ReturnType<typeof usePatientCombobox>;
/**
 * Each render replaces list with the hook's latest result, so the tests must read it anew instead
 * of holding on to an old one.
 */
const Picker = () => {
  list = usePatientCombobox({ organizationId: 'clinic', keepPatientId: 'kept' });
  return null;
};

it('finds the clinic’s patients in any spelling, archived ones only if selected already', async () => {
  await clinic.show(<Picker />);
  // Sorted, so the test doesn't depend on the list's own order.
  const names = () => list.items.map(({ textValue }) => textValue).sort();
  await waitFor(() => expect(names()).toEqual(['أمل الحلبي', 'أمل المؤرشفة', 'سامر']));
  // Typed without the hamza, the name still finds both patients who are spelled with it.
  act(() => list.onInputChange('امل'));
  await waitFor(() => expect(names()).toEqual(['أمل الحلبي', 'أمل المؤرشفة']));

  const nameOf = (key: string | null) => list.getTextValueWithExtraPropsForItem({ key });
  expect(await nameOf('kept')).toEqual({ textValue: 'أمل المؤرشفة' });
  // A key that no patient has gives undefined instead of an error.
  expect(await nameOf('not here')).toBeUndefined();
});
