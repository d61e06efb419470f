import { useMemo } from 'react';
import { useLiveSuspenseQuery } from '#/library/data/liveQueries';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { createBuildDoctorsQuery } from './memberQueries';

/** Whether there are several doctors, so that treatments and appointments must show theirs. */
export const hasSeveralDoctors = (doctors: readonly { user_id: string | null }[]) =>
  new Set(doctors.map((doctor) => doctor.user_id)).size > 1;

/** `hasSeveralDoctors` for the current clinic. */
export const useIsMultiDoctorOrg = () => {
  const { organizationId } = useNullableOrganization();
  const build = useMemo(() => createBuildDoctorsQuery(organizationId ?? ''), [organizationId]);
  return hasSeveralDoctors(useLiveSuspenseQuery(build, 'organization:active-doctors').data);
};
