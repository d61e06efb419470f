import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { useMemo } from 'react';
import { skipToken, useLiveQuery } from '../../../library/data/liveQueries';
import { useOrganization } from '../../../library/user/organizationContext';
import type { ServicePrice } from './servicePrice';

const createBuildServicePriceQuery = (organizationId: string, serviceId: string) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('treatment_type_organization_customizations')
    .select(['amount', 'currency', 'unit'])
    .where('organization_id', '=', organizationId)
    .where('treatment_type_id', '=', serviceId)
    .orderBy('created_at')
    .limit(1);

/** What the clinic takes for a service; undefined while it is not known. */
export const useServicePrice = (serviceId: string | null | undefined): ServicePrice | undefined => {
  const { organizationId } = useOrganization();
  const build = useMemo(
    () => (serviceId ? createBuildServicePriceQuery(organizationId, serviceId) : skipToken),
    [organizationId, serviceId],
  );
  return useLiveQuery(build, 'treatment-form:price').data?.[0];
};
