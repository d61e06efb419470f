/*
 * Looks up what a service costs in the current organization through a live query, which is skipped
 * while no service is chosen.
 */
import { useMemo } from 'react';
import { skipToken, useLiveQuery } from '../../../library/data/liveQueries';
import { useOrganization } from '../../../library/user/organizationContext';
import { createBuildServicePriceQuery } from '../../services/createBuildServicePriceQuery';
import type { ServicePrice } from './servicePrice';

/** What the clinic takes for a service; undefined while it is not known. */
export const useServicePrice = (serviceId: string | null | undefined): ServicePrice | undefined => {
  const { organizationId } = useOrganization();
  // Memoized, so that the query gets a new builder only if the organization or the service
  // changes.
  const build = useMemo(
    () => (serviceId ? createBuildServicePriceQuery(organizationId, serviceId) : skipToken),
    [organizationId, serviceId],
  );
  return useLiveQuery(build, 'treatment-form:price').data?.[0];
};
