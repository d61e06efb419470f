/*
 * Feeds a picker with a searchable list of rows from `patient_profiles` and adds what only the
 * loaded items can tell. Their ids go to the namesake lookup, whose answer draws the options. The
 * typed text is read in two ways: as a possible number, and as a search that the first item may or
 * may not satisfy.
 */
import { createElement, useMemo } from 'react';
import { useSearchTableCombobox } from '#/library/lists/paging/useSearchTableCombobox';
import { getFullName } from '#/utils/getFullName';
import ArchivedWithNumber from '../archive/ArchivedWithNumber';
import { patientFromSearch } from '../form/patientFromSearch';
import { patientOption } from '../namesakes/patientOption';
import { useNamesakes } from '../namesakes/useNamesakes';
import { createPatientComboboxWhere, type PatientComboboxOptions } from './createPatientComboboxWhere';
import { isFirstMeant } from './isFirstMeant';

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
  // Becomes '' both for an empty search and for a text without a number, so one check against ''
  // covers both.
  const number = (typed && patientFromSearch(typed).org_local_id) || '';
  // Longer numbers that hold the typed one are those of others.
  const isNumberFree = number !== '' && !list.items.some(({ isExact }) => isExact);
  // An empty list is not unclear. With items, it is unclear when the first of them is not what the
  // text means.
  const isUnclear = useMemo(() => list.items.length > 0 && !isFirstMeant(typed, list.items), [typed, list.items]);
  return {
    ...list,
    isNumberFree,
    isNoneMeant: isNumberFree || isUnclear,
    notice: number ? createElement(ArchivedWithNumber, { typed }) : undefined,
    children: patientOption(namesakeOf),
  };
};
