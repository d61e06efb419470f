/*
 * Reads the open clinic's setting as a live query; without a clinic the query is skipped, and
 * without a row the answer is true.
 */
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { createBuildShowPublicQuery, isPublicShown } from './createBuildShowPublicQuery';

/** `isPublicShown` for the open clinic. */
export const useShowPublicTreatmentTypes = (): boolean => {
  const { organizationId } = useNullableOrganization();
  const { data } = useLiveQuery(organizationId ? createBuildShowPublicQuery(organizationId) : skipToken);
  return isPublicShown(data?.[0]);
};
