import { sql } from 'kysely';
import { createBuildClinicTreatmentsQuery } from '#/records/treatments/list/createBuildClinicTreatmentsQuery';
import { TREATMENT_ID, TREATMENT_PATIENT } from '#/records/treatments/list/treatmentOrderColumns';
import type { TreatmentViewer } from '#/records/treatments/list/treatmentRows';
import { EMPTY_TREATMENTS_FILTERS } from '#/records/treatments/list/treatmentsFilters';

type Options = {
  organizationId: string;
  viewer: TreatmentViewer;
  /** Only this patient's. */
  patientProfileId?: string;
  /** Listed even if its patient was archived, because the expense already has this treatment. */
  keepTreatmentId?: string | null;
};
type Build = ReturnType<typeof createBuildClinicTreatmentsQuery>;

/** The clinic's treatments to pick from, most recently updated first, without those of archived patients. */
export const createBuildGlobalTreatmentsListQuery =
  ({ organizationId, viewer, patientProfileId, keepTreatmentId = null }: Options) =>
  (...[db, dialect, dbHelpers, searchText = '']: [...Parameters<Build>, typed?: string]) =>
    createBuildClinicTreatmentsQuery({
      organizationId,
      viewer,
      searchText,
      filters: { ...EMPTY_TREATMENTS_FILTERS, patientProfileIds: patientProfileId ? [patientProfileId] : null },
      sort: 'recentlyUpdated',
    })(db, dialect, dbHelpers).where(
      sql<boolean>`(${TREATMENT_ID} is ${keepTreatmentId} or ${TREATMENT_PATIENT} not in (
        select id from patient_profiles where archived_at is not null))`,
    );
