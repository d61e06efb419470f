import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import { patientFromSearch } from '../form/patientFromSearch';
import { createBuildArchivedWithNumberQuery } from './createBuildArchivedWithNumberQuery';

/** The archived patients whose whole file number was typed, unless somebody else has it, too. */
export const useArchivedWithNumber = (typed: string) => {
  const { organizationId } = useOrganization();
  const number = patientFromSearch(typed).org_local_id;
  const build = number ? createBuildArchivedWithNumberQuery({ organizationId, number }) : skipToken;
  return useLiveQuery(build, 'patients:archived-with-number').data ?? [];
};
