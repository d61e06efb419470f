import { useSearchTableCombobox } from '#/library/lists/paging/useSearchTableCombobox';
import { getFullName } from '#/utils/getFullName';
import { createPatientComboboxWhere, type PatientComboboxOptions } from './createPatientComboboxWhere';

type Named = { first_name?: string | null; last_name?: string | null };
export const getPatientTextValue = (patient: Named) => ({ textValue: getFullName(patient) });

/** The clinic's patients to pick from. */
export const usePatientCombobox = (options: PatientComboboxOptions) =>
  useSearchTableCombobox({
    table: 'patient_profiles',
    getTextValueWithExtraPropsForItem: getPatientTextValue,
    where: createPatientComboboxWhere(options),
    keys: [options.organizationId, options.keepPatientId ?? ''],
    name: 'patients:combobox',
  });
