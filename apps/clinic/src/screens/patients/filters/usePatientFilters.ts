import { useCallback } from 'react';
import type { FilterFieldOptions } from '#/library/lists/usage/filterFields';
import { useListFilterTracking } from '#/library/lists/usage/useListFilterTracking';
import type { PatientFilters } from '#/records/patients/list/patientFilters';
import { usePatientListFilters } from './usePatientListFilters';

const FIELDS: FilterFieldOptions = { fieldOf: (key) => (key === 'clear' ? null : key) };

/**
 * The filters of the patients' list. The tab has them in its address, the panel beside the calendar only on the device.
 */
export const usePatientFilters = ({ embedded }: { embedded: boolean }) => {
  const { selectedFilters, setSelectedFilters } = usePatientListFilters({
    mode: embedded ? 'stored' : 'address',
    isRemembering: !embedded,
  });
  const track = useListFilterTracking('patients', FIELDS);
  const change = useCallback(
    (update: (current: PatientFilters) => PatientFilters) => {
      track(selectedFilters, update(selectedFilters));
      setSelectedFilters(update);
    },
    [selectedFilters, setSelectedFilters, track],
  );
  return [selectedFilters, change] as const;
};
