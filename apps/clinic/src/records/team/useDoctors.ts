/*
 * Follows the clinic's doctors with a live query, sorts them with regard to the current user, and
 * reduces each to two ids and a name. The query builder is memoized, so it changes only with the
 * clinic.
 */
import { useMemo } from 'react';
import { useLiveQuery } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import { sortMembers } from '#/library/user/sortMembers';
import { useUser } from '#/library/user/userContext';
import { getFullName } from '#/utils/getFullName';
import { createBuildAssignedDoctorListQuery } from './memberQueries';

/** The doctors to filter by, former ones included, because their patients are still there. */
export const useDoctors = () => {
  const { userId } = useUser();
  const { organizationId } = useOrganization();
  const { data } = useLiveQuery(
    useMemo(() => createBuildAssignedDoctorListQuery(organizationId), [organizationId]),
    'organization:doctors',
  );
  // Until the first result arrives, the list is empty. `id` is that of the membership, `userId`
  // that of the person.
  return useMemo(
    () =>
      sortMembers(data ?? [], userId).map((doctor) => ({
        id: doctor.id,
        userId: doctor.user_id,
        name: getFullName(doctor) || '(بدون اسم)',
      })),
    [data, userId],
  );
};

export type Doctor = ReturnType<typeof useDoctors>[number];
