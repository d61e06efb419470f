import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { useMemo } from 'react';
import { lazyFunctions } from '#/components/lazyPart';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { useNullableOrganization } from '#/library/user/organizationContext';

/** Loaded when they are needed, since they come with the coordinates of some hundred cities. */
const useLocationFunctions = lazyFunctions(() => import('./clinicPrayerLocation'));

const createBuildClinicPlaceQuery = (organizationId: string) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('organizations')
    .select(['country', 'city', 'timezone', 'latitude', 'longitude'])
    .where('id', '=', organizationId);

/** The place for the selected clinic's prayer times; undefined until it has been read, and while not `enabled`. */
export const useClinicPrayerLocation = (enabled = true) => {
  const { organizationId } = useNullableOrganization();
  const build = useMemo(
    () => (enabled && organizationId ? createBuildClinicPlaceQuery(organizationId) : skipToken),
    [enabled, organizationId],
  );
  const row = useLiveQuery(build, 'prayer-times:clinic-place').data?.[0];
  const functions = useLocationFunctions(build !== skipToken);
  return useMemo(() => row && functions?.clinicPrayerLocation(row), [row, functions]);
};
