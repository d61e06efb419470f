/*
 * Connects React components to the stored day period of a patient or a doctor. The reading hooks
 * hand a memoized query to `useLiveQuery`, or `skipToken` while there is no id, and reduce its
 * rows to one value. The updating hooks call the save functions, which write the column that the
 * queries read, so a change comes back through the live queries and not through the mutation's
 * result.
 */
import { useMutation } from '@tanstack/react-query';
import { useMemo } from 'react';
import { skipToken, useLiveQuery, useSystem } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import type { DayPeriod } from '../schedulingConfig';
import {
  createBuildDoctorDayPeriodQuery,
  createBuildPatientDayPeriodQuery,
  saveDoctorDayPeriod,
  savePatientDayPeriod,
} from './saveDayPeriod';

/**
 * Rows not yet loaded, no row and an emptied preference give null alike, so callers can't tell
 * them apart.
 */
const periodIn = (rows: { preferred_day_period: string | null }[] | undefined) =>
  (rows?.[0]?.preferred_day_period ?? null) as DayPeriod | null;

/** The part of the day that a patient prefers. */
export const usePatientDayPeriodPref = (patientId: string | null | undefined): DayPeriod | null => {
  const build = useMemo(() => (patientId ? createBuildPatientDayPeriodQuery(patientId) : skipToken), [patientId]);
  return periodIn(useLiveQuery(build, 'scheduling:patient-period').data);
};

/** The part of the day that a doctor prefers in this clinic. */
export const useDoctorDayPeriodPref = (memberId: string | null | undefined): DayPeriod | null => {
  const { organizationId } = useOrganization();
  // The clinic is part of the key: after a change of organization the query must be built anew.
  const build = useMemo(
    () => (memberId ? createBuildDoctorDayPeriodQuery(organizationId, memberId) : skipToken),
    [organizationId, memberId],
  );
  return periodIn(useLiveQuery(build, 'scheduling:doctor-period').data);
};

// Preferences are written to the device's database, so the mutations must not wait for a network.
const OFFLINE_TOO = { networkMode: 'always' } as const;

export const useUpdatePatientDayPeriod = () => {
  const { db } = useSystem();
  return useMutation({
    mutationFn: ({ patientId, value }: { patientId: string; value: DayPeriod | null }) =>
      savePatientDayPeriod(db, patientId, value),
    ...OFFLINE_TOO,
  });
};

export const useUpdateDoctorDayPeriod = () => {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  return useMutation({
    mutationFn: ({ memberId, value }: { memberId: string; value: DayPeriod | null }) =>
      saveDoctorDayPeriod(db, organizationId, memberId, value),
    ...OFFLINE_TOO,
  });
};
