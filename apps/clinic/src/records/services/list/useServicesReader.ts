/*
 * Starts the query of all services ahead of time, with the same visibility setting as the pickers.
 * The returned function stays the same until the clinic or that setting changes.
 */
import { useCallback } from 'react';
import { useQueryStarter } from '#/library/data/liveQueries';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { createBuildServicesQuery } from './createBuildServicesQuery';
import { useShowPublicTreatmentTypes } from './useShowPublicTreatmentTypes';

/** Returns a function that preloads the clinic's services for their page. */
export const useServicesReader = () => {
  const startQuery = useQueryStarter();
  const { organizationId } = useNullableOrganization();
  const showPublic = useShowPublicTreatmentTypes();
  return useCallback(() => {
    // Does nothing while no clinic is open.
    if (organizationId) startQuery(createBuildServicesQuery(organizationId, showPublic), 'settings:services');
  }, [startQuery, organizationId, showPublic]);
};
