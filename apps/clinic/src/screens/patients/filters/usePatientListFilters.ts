import { useValue } from '@legendapp/state/react';
import { useCallback, useMemo } from 'react';
import { useOrganization } from '#/library/user/organizationContext';
import {
  type AgeBand,
  type AgeRange,
  changeFilters,
  filtersToParams,
  type PatientFilterParams,
  type PatientFilters,
  type PatientGender,
  paramsToFilters,
} from '#/records/patients/list/patientFilters';
import { usePatientListRights } from '#/records/patients/list/usePatientListRights';
import { patientListFilters$, readListFilters, rememberListFilters } from './patientListFilters';
import { useAddressFilters } from './useAddressFilters';

type Key = keyof PatientFilters;
type Update = PatientFilters | ((current: PatientFilters) => PatientFilters);

/** Filters that hold values, so that `toggleFilter` can't switch them on. */
const VALUES: readonly Key[] = ['assignedToMemberIds', 'labelIds', 'ageRange', 'gender'];
const APPOINTMENT_PERIODS = ['today', 'thisWeek', 'nextWeek'] as const;

export const isFilterSelected = (filters: PatientFilters, key: Key) => {
  const value = filters[key];
  return Array.isArray(value) ? value.length > 0 : Boolean(value);
};

export const toggleFilter = (filters: PatientFilters, key: Key): PatientFilters => {
  if (key === 'clear') return { clear: true };
  return VALUES.includes(key) ? filters : changeFilters(filters, { [key]: !filters[key] });
};

/** The filters with these doctors; an empty list stands for everybody's patients. */
export const mutateMembersFilter = (filters: PatientFilters, assignedToMemberIds: string[]) =>
  changeFilters(filters, { assignedToMemberIds });

const useStoredFilters = () => {
  const { organizationId } = useOrganization();
  const stored = useValue(patientListFilters$);
  const params = useMemo(() => readListFilters(organizationId, stored), [organizationId, stored]);
  const change = useCallback(
    (next: (current: PatientFilterParams) => PatientFilterParams) =>
      rememberListFilters(organizationId, next(readListFilters(organizationId))),
    [organizationId],
  );
  return [params, change] as const;
};

type Options = {
  /** Where the filters live: in the address of the list's page, or only in what the user's device remembers. */
  mode: 'address' | 'stored';
  /** Whether the device also remembers the filters in the address. */
  isRemembering?: boolean;
};

/** The filters of the patients' list, and functions that change them. Several changes in a row add up. */
export const usePatientListFilters = ({ mode, isRemembering = false }: Options) => {
  const stored = useStoredFilters();
  const inAddress = useAddressFilters({ isEnabled: mode === 'address', isRemembering });
  const [params, change] = mode === 'address' ? inAddress : stored;
  const { usableFilters } = usePatientListRights();
  /** Links, and what was chosen before a right was taken away, can hold filters that the member may not use. */
  const read = useCallback(
    (current: PatientFilterParams) => {
      const filters = Object.entries(paramsToFilters(current));
      const isUsable = (key: string) => usableFilters[key as keyof typeof usableFilters] ?? true;
      return changeFilters(Object.fromEntries(filters.filter(([key]) => isUsable(key))), {});
    },
    [usableFilters],
  );
  const selectedFilters = useMemo(() => read(params), [read, params]);

  const operations = useMemo(() => {
    const setSelectedFilters = (update: Update) =>
      change((current) => filtersToParams(typeof update === 'function' ? update(read(current)) : update));
    const set = (changed: Omit<PatientFilters, 'clear'>) =>
      setSelectedFilters((filters) => changeFilters(filters, changed));
    return {
      setSelectedFilters,
      toggleFilter: (key: Key) => setSelectedFilters((filters) => toggleFilter(filters, key)),
      setAppointmentDateFilter: (period: (typeof APPOINTMENT_PERIODS)[number] | null) =>
        set(Object.fromEntries(APPOINTMENT_PERIODS.map((key) => [key, key === period]))),
      setArchivedFilter: (archived: boolean) => set({ archived }),
      setGenderFilter: (gender: PatientGender[] | null) => set({ gender: gender ?? undefined }),
      setLabelFilter: (labelIds: string[]) => set({ labelIds }),
      setAgeBandsFilter: (ageBands: AgeBand[] | null) => set({ ageBands: ageBands ?? undefined }),
      setUnsetDobFilter: (unsetDob: boolean) => set({ unsetDob }),
      setAgeRangeFilter: (ageRange: AgeRange | null) => set({ ageRange: ageRange ?? undefined }),
    };
  }, [change, read]);

  return {
    selectedFilters,
    ...operations,
    isFilterSelected: (key: Key) => isFilterSelected(selectedFilters, key),
    isMemberFilterSelected: (id: string) => Boolean(selectedFilters.assignedToMemberIds?.includes(id)),
    mutateMembersFilter,
  };
};
