/*
 * Keeps the treatment filters in the address and hands them out in the list's own shape. A change
 * goes from the filter object through usage tracking into an address patch, and comes back as new
 * state from which the filters are derived again.
 */
import { useCallback, useMemo } from 'react';
import { clearKeys } from '#/library/lists/selections';
import { useUrlState } from '#/library/lists/urlState/useUrlState';
import { DATE_RANGE_FILTERS } from '#/library/lists/usage/filterFields';
import { useListFilterTracking } from '#/library/lists/usage/useListFilterTracking';
import { useNullableOrganization } from '#/library/user/organizationContext';
import {
  PATIENT_TREATMENTS_FILTER_KEYS,
  patientTreatmentsParsers,
} from '#/records/treatments/filters/patientTreatmentsParsers';
import type { PatientTreatmentsFilters } from '#/records/treatments/list/patientTreatmentsFilters';
import {
  hasPatientTreatmentsFilters,
  patientTreatmentsFilters,
  patientTreatmentsUrlPatch,
} from './patientTreatmentsUrl';

/** The list's name in usage events. */
export const PATIENT_TREATMENTS_LIST = 'patient_treatments';

/** The filters of the treatments on the open patient's page, which keeps them in its address. */
export const usePatientTreatmentsFilters = () => {
  const { organizationId } = useNullableOrganization();
  const [state, setState] = useUrlState(patientTreatmentsParsers, organizationId);
  // The memo keeps the same object while the state is unchanged. usePatientTreatments compares
  // filters by identity to tell whether its rows lag behind, so a new object on each render would
  // look like a change.
  const filters = useMemo(() => patientTreatmentsFilters(state), [state]);
  const track = useListFilterTracking(PATIENT_TREATMENTS_LIST, DATE_RANGE_FILTERS);
  const setFilters = useCallback(
    (next: PatientTreatmentsFilters) => {
      track(filters, next);
      setState(patientTreatmentsUrlPatch(next));
    },
    [filters, setState, track],
  );
  // Empties the filter keys directly, without a call to track.
  const clearFilters = useCallback(() => setState(clearKeys(PATIENT_TREATMENTS_FILTER_KEYS)), [setState]);
  return { state, filters, hasFilters: hasPatientTreatmentsFilters(state), setFilters, clearFilters };
};
