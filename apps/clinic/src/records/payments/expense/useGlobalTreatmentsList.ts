/*
 * Feeds the treatment picker of the expense form. One query builder serves both the searchable
 * list and the lookup of a single chosen treatment, and `described` gives both the same text.
 */
import { sql } from 'kysely';
import type { ComboboxItem } from '#/components/pickers/comboboxItem';
import { useSystem } from '#/library/data/liveQueries';
import { useDatabaseList } from '#/library/lists/paging/useDatabaseList';
import { useOrganization } from '#/library/user/organizationContext';
import { TREATMENT_ID } from '#/records/treatments/list/treatmentOrderColumns';
import { useTreatmentViewer } from '#/records/treatments/list/useTreatmentViewer';
import { getFullName } from '#/utils/getFullName';
import { createBuildGlobalTreatmentsListQuery } from './createBuildGlobalTreatmentsListQuery';

type Options = { patientProfileId?: string; keepTreatmentId?: string | null };
type Row = { id: string; treatment_type_name: string | null } & Record<
  `patient_${'first' | 'last'}_name`,
  string | null
>;

/** The clinic's treatments to pick from, or those of one patient. */
export const useGlobalTreatmentsList = ({ patientProfileId, keepTreatmentId }: Options) => {
  const { db, dialect, dbHelpers } = useSystem();
  const { organizationId } = useOrganization();
  const viewer = useTreatmentViewer();
  // Serves as the query's options and as part of the list's key, so that another patient or kept
  // treatment makes another list.
  const asked = { organizationId, viewer, patientProfileId, keepTreatmentId };
  const buildQuery = createBuildGlobalTreatmentsListQuery(asked);
  const described = (row: Row) => {
    // The patient's name is left out when the list is of one patient. Otherwise type and name are
    // joined, as in "زرعة · رنا", and a missing part is dropped with its separator.
    const patient =
      !patientProfileId && getFullName({ first_name: row.patient_first_name, last_name: row.patient_last_name });
    return { key: row.id, textValue: [row.treatment_type_name, patient].filter(Boolean).join(' · ') };
  };
  const list = useDatabaseList({
    name: 'expense-form:treatments-combobox',
    key: ['treatments', asked],
    skipCount: true,
    buildQuery,
    getTextValueWithExtraPropsForItem: described,
  });
  return {
    ...list,
    /** Reads the chosen treatment, since a form holds only its id. */
    getTextValueWithExtraPropsForItem: async ({ key }: ComboboxItem) => {
      // Narrows the list's own query to one id, so its conditions still hold. Without a match the
      // result is undefined.
      const [row] = await buildQuery(db, dialect, dbHelpers).where(sql<boolean>`${TREATMENT_ID} = ${key}`).execute();
      return row && { textValue: described(row).textValue, patient_profile_id: row.patient_profile_id };
    },
  };
};
export type GlobalTreatment = ReturnType<typeof useGlobalTreatmentsList>['items'][number];
