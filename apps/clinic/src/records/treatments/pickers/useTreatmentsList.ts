import { useSystem } from '#/library/data/liveQueries';
import { useDatabaseList } from '#/library/lists/paging/useDatabaseList';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { useTreatmentViewer } from '../list/useTreatmentViewer';
import { createBuildTreatmentsListQuery } from './createBuildTreatmentsListQuery';

type Row = { treatment_type_name: string | null; treatment_type_id: string | null; tooth_ids: string };

const described = ({ treatment_type_name, treatment_type_id, tooth_ids }: Row) => ({
  textValue: treatment_type_name ?? '',
  treatment_type_id,
  tooth_ids,
});

/** A patient's treatments for a picker. */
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
    getTextValueWithExtraPropsForItem: described,
  });
  return {
    ...list,
    /** Describes the selected treatment, of which records hold only the id. */
    getTextValueWithExtraPropsForItem: async ({ key }: { key: string | null }) => {
      const row = await buildQuery(db, dialect, dbHelpers)?.where('treatments.id', '=', key).executeTakeFirst();
      return row && described(row);
    },
  };
};

export type TreatmentItem = ReturnType<typeof useTreatmentsList>['items'][number];
