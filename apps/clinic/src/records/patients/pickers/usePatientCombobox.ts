import { useSearchTableCombobox } from '#/library/lists/paging/useSearchTableCombobox';
import { getFullName } from '#/utils/getFullName';
import { patientOption } from '../namesakes/patientOption';
import { useNamesakes } from '../namesakes/useNamesakes';
import { createPatientComboboxWhere, type PatientComboboxOptions } from './createPatientComboboxWhere';

type Named = { first_name?: string | null; last_name?: string | null };
export const getPatientTextValue = (patient: Named) => ({ textValue: getFullName(patient) });

/** The clinic's patients to pick from. Those with the same name are shown with their file and phone numbers. */
export const usePatientCombobox = (options: PatientComboboxOptions) => {
  const list = useSearchTableCombobox({
    table: 'patient_profiles',
    getTextValueWithExtraPropsForItem: getPatientTextValue,
    where: createPatientComboboxWhere(options),
    keys: [options.organizationId, options.keepPatientId ?? ''],
    name: 'patients:combobox',
  });
  const namesakeOf = useNamesakes(list.items.map(({ id }) => id));
  return { ...list, children: patientOption(namesakeOf) };
};
