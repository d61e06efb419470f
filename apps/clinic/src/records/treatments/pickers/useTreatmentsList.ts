import { useSystem } from '../../../library/data/liveQueries';
import { useDatabaseList } from '../../../library/lists/paging/useDatabaseList';
import { useNullableOrganization } from '../../../library/user/organizationContext';
import { useTreatmentViewer } from '../list/useTreatmentViewer';
import { createBuildTreatmentsListQuery } from './createBuildTreatmentsListQuery';

const nameOf = (treatment: { treatment_type_name: string | null } | undefined) => ({
  textValue: treatment?.treatment_type_name ?? '',
});

/** A patient's treatments to pick from. */
export const useTreatmentsList = (patientId: string | null | undefined) => {
  const { db, dialect, dbHelpers } = useSystem();
  const organizationId = useNullableOrganization().organizationId ?? '';
  const viewer = useTreatmentViewer();
  const buildQuery = createBuildTreatmentsListQuery(patientId, organizationId, viewer);
  const list = useDatabaseList({
    name: 'appointment-form:treatment-combobox',
    key: ['treatments', patientId, organizationId, viewer],
    skipCount: true,
    buildQuery,
    getTextValueWithExtraPropsForItem: nameOf,
  });
  return {
    ...list,
    /** For the chosen one, of which a record holds the key alone. */
    getTextValueWithExtraPropsForItem: async ({ key }: { key: string | null }) =>
      nameOf(await buildQuery(db, dialect, dbHelpers)?.where('treatments.id', '=', key).executeTakeFirst()),
  };
};
