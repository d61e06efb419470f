import { fetchAllPaginatedSearchTableRows } from '#/library/export/fetchAllRows';
import type { QuerySystem } from '#/library/lists/paging/ListQuery';
import type { Weekday } from '#/library/locale/getWeekStartsOn';
import { createBuildQuery, type ReadableBills } from '#/records/patients/list/createBuildQuery';
import { decodePatientRow, type PatientListRow } from '#/records/patients/list/decodePatientRow';
import type { PatientFilters } from '#/records/patients/list/patientFilters';
import type { PatientSortKey } from '#/records/patients/list/patientSorts';
import type { Steps } from '#/utils/inSteps';

type Options<Item> = QuerySystem &
  Steps & {
    filters: PatientFilters;
    sort: PatientSortKey;
    weekStartsOn: Weekday;
    primaryCurrency: string;
    bills: ReadableBills;
    organizationId: string;
    /** The clinic's country, for phone numbers typed as they are dialled there. */
    country?: string | null;
    /** What stands in the list's search field. */
    searchTerm: string;
    toItem?: (row: PatientListRow) => Item;
  };

/** Every patient that the list would show, in the list's order. */
export const fetchPatientsForExport = async <Item = PatientListRow>({
  filters,
  sort,
  weekStartsOn,
  primaryCurrency,
  bills,
  organizationId,
  searchTerm,
  toItem = (row) => row as Item,
  ...system
}: Options<Item>): Promise<Item[]> =>
  fetchAllPaginatedSearchTableRows({
    ...system,
    table: 'patient_profiles',
    filterText: searchTerm,
    buildQuery: createBuildQuery(filters, organizationId, sort, weekStartsOn, primaryCurrency, bills),
    toItem: (row) => toItem(decodePatientRow(row)),
  });
