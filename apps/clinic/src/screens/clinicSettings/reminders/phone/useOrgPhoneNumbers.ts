import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { useMemo } from 'react';
import { useLiveQuery } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';

export type OrgPhoneNumber = {
  id: string;
  /** "+963944123456" */
  value: string;
  isVerified: boolean;
};

const createBuildOrgPhoneNumbersQuery = (organizationId: string) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('org_phone_numbers')
    .select(['id', 'value', 'verified_at'])
    .where('organization_id', '=', organizationId)
    // Those without one come last: for SQLite nothing is less than anything.
    .orderBy('verified_at', 'desc')
    .orderBy('created_at');

/** The clinic's own numbers: verified ones first, the latest of them at the top. */
export const useOrgPhoneNumbers = () => {
  const { organizationId } = useOrganization();
  const build = useMemo(() => createBuildOrgPhoneNumbersQuery(organizationId), [organizationId]);
  const { data } = useLiveQuery(build, 'organization:phone-numbers');
  const numbers = useMemo(
    () =>
      (data ?? []).flatMap(({ id, value, verified_at }): OrgPhoneNumber[] =>
        value ? [{ id, value, isVerified: Boolean(verified_at) }] : [],
      ),
    [data],
  );
  return { numbers, isLoaded: data !== undefined };
};
