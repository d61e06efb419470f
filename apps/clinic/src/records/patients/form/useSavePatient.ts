/*
 * Builds the save function of the patient form and hands it to useSaveRecord together with the
 * failure messages. Saving goes through submitPatient, which inserts or updates depending on
 * whether the opened record has an id. Tracking events follow only once that has succeeded, and
 * the result carries the columns as they were stored.
 */
import { useSaveRecord } from '#/components/forms/fieldKit/useSaveRecord';
import { useSystem } from '#/library/data/liveQueries';
import { storedColumns } from '#/library/data/storedColumns';
import { useOrganizationCountry } from '#/library/locale/useOrganizationCountry';
import { useTracking } from '#/library/tracking/useTracking';
import { useOrganization } from '#/library/user/organizationContext';
import { UserFacingError } from '#/utils/UserFacingError';
import type { PatientFormValues } from './patientRecord';
import { PATIENT_COLUMNS, submitPatient } from './submitPatient';

const failures = {
  notStored: 'تعذّر حفظ المريض. بقي ما أدخلته كما هو',
  incomplete: 'حُفظ المريض، لكن تعذّر إكمال ما بعده',
};

export type SavedPatient = PatientFormValues & { patientId: string };
export type OnSavePatient = (patient: SavedPatient) => unknown;

type Options = { refusal?: string; onSave?: OnSavePatient; onClose: () => void };

/** The submit handler of the patient form. */
export const useSavePatient = ({ refusal, onSave, onClose }: Options) => {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const defaultCountry = useOrganizationCountry();
  const { trackEvent } = useTracking();

  const save = async (values: PatientFormValues, opened: PatientFormValues): Promise<SavedPatient> => {
    // Refuses before anything is written. An empty text refuses too, since only undefined lets the
    // save go on.
    if (refusal !== undefined) throw new UserFacingError(refusal);
    const labelIds = values.label_ids ?? [];
    const initialLabelIds = opened.label_ids ?? [];
    // A form may open with values but no id, for example prefilled from a search; that still
    // counts as a new patient.
    const isNew = !opened.id;
    const { patientId, phoneCount } = await submitPatient(db, {
      values,
      isNew,
      existingId: opened.id ?? undefined,
      organizationId,
      initialLabelIds,
      defaultCountry,
      initialValues: opened,
    });
    if (isNew) trackEvent('patient:created', { patientId, phoneCount });
    else {
      // With A and B opened and B and C submitted, A is reported as removed and C as assigned,
      // while B causes no event.
      for (const labelId of initialLabelIds) {
        if (!labelIds.includes(labelId)) trackEvent('patient:label_removed', { patientId, labelId });
      }
      for (const labelId of labelIds) {
        if (!initialLabelIds.includes(labelId)) trackEvent('patient:label_assigned', { patientId, labelId });
      }
      trackEvent('patient:updated', { patientId, phoneCount });
    }
    // Stored columns replace the typed ones, so ' 1047 ' is returned as '1047'. Phone numbers and
    // labels are not among these columns and stay as typed.
    return { ...values, ...storedColumns(PATIENT_COLUMNS, values), id: patientId, patientId };
  };
  return useSaveRecord({ save, onSave, onClose, failures });
};
