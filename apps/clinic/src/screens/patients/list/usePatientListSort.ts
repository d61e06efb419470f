import { createPersistedSortStore } from '#/library/lists/sorting/createPersistedSortStore';
import type { PatientFilters } from '#/records/patients/list/patientFilters';
import { getSortOptions, getSortScopeKey } from '#/records/patients/list/patientSorts';

export const patientListSortStore = createPersistedSortStore('patients.listSortOrders.v1');

/** The sort order of the list, which is remembered separately for each set of filters. */
export const usePatientListSort = (filters: PatientFilters) =>
  patientListSortStore.useSort(getSortScopeKey(filters), getSortOptions(filters));
