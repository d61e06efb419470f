/*
 * Supplies the patient list with its paging state, and a function that fetches all matching rows
 * for an export. Both use the same search settings, clinic and sort, so an export covers what the
 * list is showing, but each has its own query builder.
 */
import { useMemo } from 'react';
import { useLiveQuery, useSystem } from '../../library/data/liveQueries';
import { fetchAllPaginatedSearchTableRows } from '../../library/export/fetchAllRows';
import { usePaginatedSearchTable } from '../../library/lists/paging/usePaginatedSearchTable';
import { createBuildClinicCountryQuery } from './createBuildClinicCountryQuery';
import { createBuildPatientsExportQuery, createBuildPatientsQuery } from './createBuildPatientsQuery';
import type { PatientRow } from './PatientListItem';
import type { PatientSortKey } from './patientSorts';
import type { ExportedPatient } from './patientsExportConfig';

type Options = { organizationId: string; searchTerm: string; sort: PatientSortKey };

const TABLE = 'patient_profiles';

/** The clinic's patients that match what was typed, a page at a time or all of them. */
export const usePatients = ({ organizationId, searchTerm, sort }: Options) => {
  const { db, dialect, dbHelpers } = useSystem();
  // The builder is memoized so that it keeps its identity until the clinic changes. Before the
  // first result there is no row, and the country is undefined.
  const { data: [clinic] = [] } = useLiveQuery(
    useMemo(() => createBuildClinicCountryQuery(organizationId), [organizationId]),
    'organization:country',
  );
  const search = { table: TABLE, filterText: searchTerm, country: clinic?.country } as const;
  // The clinic and the sort are passed as keys because buildQuery is a new function on every
  // render.
  const list = usePaginatedSearchTable<PatientRow>({
    ...search,
    keys: [organizationId, sort],
    buildQuery: createBuildPatientsQuery({ organizationId, sort }),
    name: 'patients:list',
    withFilteredCount: true,
  });

  // Uses the search text and sort of the render it came from. The caller's signal is handed on to
  // the fetch.
  const fetchAll = (signal: AbortSignal) =>
    fetchAllPaginatedSearchTableRows<ExportedPatient>({
      ...search,
      buildQuery: createBuildPatientsExportQuery({ organizationId, sort }),
      signal,
      db,
      dialect,
      dbHelpers,
    });
  return { ...list, fetchAll };
};
