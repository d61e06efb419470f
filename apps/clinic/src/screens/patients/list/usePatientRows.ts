import { useValue } from '@legendapp/state/react';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { useMemo } from 'react';
import { useLiveQuery } from '#/library/data/liveQueries';
import { usePaginatedSearchTable } from '#/library/lists/paging/usePaginatedSearchTable';
import { useDefaultCurrency, useHomeCountry } from '#/library/locale/clinicCurrencies';
import { today$ } from '#/library/locale/deviceLocale';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useWeekStartsOn } from '#/library/locale/useWeekStartsOn';
import { useOrganization } from '#/library/user/organizationContext';
import { createBuildQuery, PATIENT_LIST_TABLES } from '#/records/patients/list/createBuildQuery';
import { decodePatientRow, type PatientListRow, type PatientQueryRow } from '#/records/patients/list/decodePatientRow';
import type { PatientFilters } from '#/records/patients/list/patientFilters';
import { usePatientListRights } from '#/records/patients/list/usePatientListRights';
import { usePatientListSort } from './usePatientListSort';

type Options = { filters: PatientFilters; searchTerm: string };

/** Memoised by row: an unchanged row stays the same object, and is not rendered again. */
const decoded = new WeakMap<object, PatientListRow>();
const decode = (row: PatientQueryRow) => {
  const known = decoded.get(row) ?? decodePatientRow(row);
  decoded.set(row, known);
  return known;
};

/** The parameters of the list's query, besides the search. */
export const usePatientListQuery = (filters: PatientFilters) => {
  const { setSelection, autoSort: _, ...sorting } = usePatientListSort(filters);
  return {
    organizationId: useOrganization().organizationId,
    country: useHomeCountry(),
    primaryCurrency: useDefaultCurrency(),
    bills: usePatientListRights().bills,
    weekStartsOn: useWeekStartsOn(),
    sorting: { ...sorting, onSelectionChange: setSelection },
  };
};

/** One patient of a clinic, if it has any, archived or not. */
const createBuildAnyPatientQuery = (organizationId: string) => (db: Kysely<ClinicDatabase>) =>
  db.selectFrom('patient_profiles').select('id').where('organization_id', '=', organizationId).limit(1);

/** The clinic's patients as the list shows them, a page at a time. */
export const usePatientRows = ({ filters, searchTerm }: Options) => {
  const { organizationId, country, primaryCurrency, bills, weekStartsOn, sorting } = usePatientListQuery(filters);
  const { sort } = sorting;
  // "Today" begins with local midnight, and ends with the next. Its text is enough here: `useToday` would
  // put the whole calendar library into the first load.
  const { timeZone } = useLocale();
  const today = useValue(today$);
  const { items, ...list } = usePaginatedSearchTable({
    table: 'patient_profiles',
    filterText: searchTerm,
    country,
    keys: [organizationId, filters, sort, weekStartsOn, primaryCurrency, bills, timeZone, today],
    buildQuery: createBuildQuery(filters, organizationId, sort, weekStartsOn, primaryCurrency, bills),
    watchedTables: PATIENT_LIST_TABLES,
    name: 'patients:list',
    withFilteredCount: true,
  });
  const { data: anyone } = useLiveQuery(
    useMemo(() => createBuildAnyPatientQuery(organizationId), [organizationId]),
    'patients:any',
  );
  return {
    ...list,
    rows: useMemo(() => items.map(decode), [items]),
    sorting,
    /** Whether the clinic has any patient, archived or not; undefined until that is known. */
    hasAny: anyone && anyone.length > 0,
  };
};
