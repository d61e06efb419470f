import { useMemo, useRef } from 'react';
import { Footer, FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { useOpenState } from '#/components/layers/useOpenState';
import { DOT } from '#/components/lists/WholeParts';
import { useIsTouch } from '#/components/viewport';
import { useDefaultCurrency } from '#/library/locale/clinicCurrencies';
import { useCan, useCanAll } from '#/library/permissions/useCan';
import { usePatientName } from '#/records/patients/usePatientName';
import { labWorkAbilities, treatmentFinancialsAbility } from '../treatments/treatmentAbilities';
import { AddOrEditLabWorkForm } from './form/AddOrEditLabWorkForm';
import { toLabWorkRecord } from './form/labWorkRecord';
import { useDeleteLabWork } from './form/useDeleteLabWork';
import { useSaveLabWork } from './form/useSaveLabWork';
import type { LabWorkRow } from './labWorkQueries';
import { ADD_LAB_WORK_LABEL } from './TreatmentLabWorkList';

type Props = {
  patientId?: string;
  treatmentId: string;
  service?: string | null;
  /** Whether the member is the treatment's doctor. */
  isOwnTreatment: boolean;
  /** The number of the treatment's teeth, by which some services are priced. */
  toothCount: number;
  /** The item to edit; null adds one. */
  editingRow: LabWorkRow | null;
  isOpen: boolean;
  onOpen?: () => void;
  onClose: () => void;
};

/** Adds lab work to a treatment, or edits it. */
export const TreatmentLabWorkRecordForm = (props: Props) => (
  <LabWorkForm key={props.editingRow ? `edit-${props.editingRow.id}` : 'new-lab-work'} {...props} />
);

function LabWorkForm({ patientId, treatmentId, service, isOwnTreatment, toothCount, editingRow, ...layer }: Props) {
  const { isOpen, open, close } = useOpenState(layer);
  const defaultCurrency = useDefaultCurrency();
  const canSeeCost = useCan(treatmentFinancialsAbility(isOwnTreatment)).ok;
  const canDelete = useCanAll(labWorkAbilities(isOwnTreatment).delete).ok;
  const isCostKept = editingRow !== null && !canSeeCost;
  const save = useSaveLabWork({ treatmentId, toothCount, keepCost: isCostKept, onClose: close });
  const remove = useDeleteLabWork(close);
  const initialValues = useMemo(() => toLabWorkRecord(editingRow, defaultCurrency), [editingRow, defaultCurrency]);
  const firstField = useRef<{ focus: () => void }>(null);
  return (
    <FormLayer
      title={editingRow ? 'تعديل العمل المخبري' : ADD_LAB_WORK_LABEL}
      about={[usePatientName(patientId), service].filter(Boolean).join(DOT)}
      testID="lab-work-form"
      isOpen={isOpen}
      onOpen={open}
      onClose={close}
      // No initial focus on touch screens: there, a focused field looks as if it had been pressed.
      initialFocusRef={useIsTouch() ? undefined : firstField}
      wrapperProps={{
        initialValues,
        // The initial values must stay: only what differs from them is saved, so that changes of colleagues are kept.
        initialValuesEqual: () => true,
        onSubmit: save,
      }}
      footer={<Footer onDelete={editingRow && canDelete ? () => remove(editingRow) : undefined} />}
    >
      <AddOrEditLabWorkForm initialFocusRef={firstField} toothCount={toothCount} isCostKept={isCostKept} />
    </FormLayer>
  );
}
