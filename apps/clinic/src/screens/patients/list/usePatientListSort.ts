import { createPersistedSortStore } from '#/library/lists/sorting/createPersistedSortStore';
import type { PatientFilters } from '#/records/patients/list/patientFilters';
import { getSortOptions, getSortScopeKey } from '#/records/patients/list/patientSorts';

export const patientListSortStore = createPersistedSortStore('patients.listSortOrders.v1');

/** The order of the list under these filters, as it was last chosen for just them. */
export const usePatientListSort = (filters: PatientFilters) =>
  patientListSortStore.useSort(getSortScopeKey(filters), getSortOptions(filters));
