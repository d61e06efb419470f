import { useSystem, useSystemStatus } from '#/library/data/liveQueries';
import { useDatabaseList } from '#/library/lists/paging/useDatabaseList';
import { useCanAll } from '#/library/permissions/useCan';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { useTreatmentViewer } from '../list/useTreatmentViewer';
import { treatmentReadAbility } from '../treatmentAbilities';
import { createBuildTreatmentsListQuery } from './createBuildTreatmentsListQuery';

type Row = { treatment_type_name: string | null; treatment_type_id: string | null; tooth_ids: string };

const described = ({ treatment_type_name, treatment_type_id, tooth_ids }: Row) => ({
  textValue: treatment_type_name ?? '',
  treatment_type_id,
  tooth_ids,
});

const DELETED = { textValue: '(معالجة محذوفة)' };

/** A patient's treatments for a picker. */
export const useTreatmentsList = (patientId: string | null | undefined) => {
  const { db, dialect, dbHelpers } = useSystem();
  const organizationId = useNullableOrganization().organizationId ?? '';
  const viewer = useTreatmentViewer();
  const { isFirstSyncCompleted } = useSystemStatus();
  const hasAll = useCanAll([treatmentReadAbility(true), treatmentReadAbility(false)]).ok && isFirstSyncCompleted;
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
    /**
     * Describes the selected treatment, of which records hold only the id. They still name one that was deleted here,
     * until the next sync: another can be chosen in its place, unlike for one that the user may not see.
     */
    getTextValueWithExtraPropsForItem: async ({ key }: { key: string | null }) => {
      const row = await buildQuery(db, dialect, dbHelpers)?.where('treatments.id', '=', key).executeTakeFirst();
      if (row) return described(row);
      return hasAll ? DELETED : undefined;
    },
  };
};

export type TreatmentItem = ReturnType<typeof useTreatmentsList>['items'][number];
