/*
 * Starts the queries behind a patient's page ahead of its opening, so that their rows may already
 * be there when the page asks for them.
 */
import { useCallback } from 'react';
import { useQueryStarter } from '#/library/data/liveQueries';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { createBuildPatientLabWorkQuery } from '#/records/labs/labWorkQueries';
import { createBuildPatientProfileForLayoutQuery } from '#/records/patients/createBuildPatientProfileForLayoutQuery';
import { createBuildPatientTreatmentsQuery } from '#/records/treatments/list/createBuildPatientTreatmentsQuery';
import type { PatientTreatmentsFilters } from '#/records/treatments/list/patientTreatmentsFilters';
import { useTreatmentViewer } from '#/records/treatments/list/useTreatmentViewer';

/** Returns a function that prefetches what a patient's page shows at first. */
export const usePatientPageReader = (filters: PatientTreatmentsFilters) => {
  const startQuery = useQueryStarter();
  const { organizationId } = useNullableOrganization();
  const viewer = useTreatmentViewer();
  return useCallback(
    (patientId: string) => {
      // The profile query needs an organization; without one nothing is started at all.
      if (!organizationId) return;
      startQuery(createBuildPatientProfileForLayoutQuery(patientId, organizationId), 'patient:page');
      // Built with the same arguments and name as in usePatientTreatments. The search is empty
      // here, so a list that has kept a search text builds a different query and gains nothing
      // from this one.
      startQuery(createBuildPatientTreatmentsQuery(patientId, filters, '', viewer), 'patient:treatments');
      startQuery(createBuildPatientLabWorkQuery(patientId), 'patient:lab-work');
    },
    [startQuery, organizationId, filters, viewer],
  );
};
