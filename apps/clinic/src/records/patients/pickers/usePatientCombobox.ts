import { foldText } from '@quorvelane/domain/arabic';
import { createElement } from 'react';
import { numbersWithZeros } from '#/library/data/search/exactMatches';
import { useSearchTableCombobox } from '#/library/lists/paging/useSearchTableCombobox';
import { getFullName } from '#/utils/getFullName';
import ArchivedWithNumber from '../archive/ArchivedWithNumber';
import { patientFromSearch } from '../form/patientFromSearch';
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
  const typed = list.inputValue.trim();
  const number = (typed && patientFromSearch(typed).org_local_id) || '';
  const meant = [number, ...numbersWithZeros(number)].map(foldText);
  return {
    ...list,
    // Longer numbers that hold the typed one are those of others.
    isNoneMeant: number !== '' && !list.items.some(({ org_local_id }) => meant.includes(foldText(org_local_id ?? ''))),
    notice: number ? createElement(ArchivedWithNumber, { typed }) : undefined,
    children: patientOption(namesakeOf),
  };
};
