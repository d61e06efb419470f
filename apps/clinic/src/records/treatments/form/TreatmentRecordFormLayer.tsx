import { useMemo, useRef } from 'react';
import { Footer, FormLayer } from '#/components/forms/fieldKit/FormLayer';
import type { ResponsiveLayerProps } from '#/components/layers/ResponsiveLayer';
import { useOpenState } from '#/components/layers/useOpenState';
import { useRefusalText } from '#/components/permissions/useRefusalText';
import { Text } from '#/components/Text';
import { useIsTouch } from '#/components/viewport';
import { ArchivedPatientScope, useIsPatientArchived } from '#/records/patients/archive/ArchivedPatientScope';
import { UnarchiveFooter } from '#/records/patients/form/UnarchiveFooter';
import { usePatientName } from '#/records/patients/usePatientName';
import { TreatmentRecordFormContent } from './TreatmentRecordFormContent';
import { newTreatment, type TreatmentRecord } from './treatmentRecord';
import { type OnSaveTreatment, useSaveTreatment } from './useSaveTreatment';
import { useTreatmentFormRights } from './useTreatmentFormRights';

type Props = Pick<
  ResponsiveLayerProps,
  'trigger' | 'isOpen' | 'onOpen' | 'onClose' | 'finalFocusRef' | 'isBottomAnchorAllowed'
> & {
  /** The patient of the treatment. */
  patientId: string;
  /** The treatment to edit, or, without an `id`, the initial values of a new one. */
  initialValues?: TreatmentRecord | null;
  /** Called after saving. The form closes once it has resolved. */
  onSave?: OnSaveTreatment;
};

/**
 * The form that adds or edits a treatment of a patient.
 *
 *     <TreatmentRecordFormLayer patientId={id} trigger={(props) => <Button {...props} />} />
 */
export const TreatmentRecordFormLayer = (props: Props) => (
  <ArchivedPatientScope isForm patientId={props.patientId}>
    <TreatmentForm key={props.initialValues?.id ?? 'new'} {...props} />
  </ArchivedPatientScope>
);

function TreatmentForm({ patientId, initialValues: record, onSave, trigger, ...layer }: Props) {
  const { isOpen, open, close } = useOpenState(layer);
  const isNew = !record?.id;
  const rights = useTreatmentFormRights(record ?? {});
  const isArchived = useIsPatientArchived();
  const refusal = useRefusalText(
    rights.toSave.reasons,
    isNew ? 'ليس لديك صلاحية لإضافة معالجة' : 'ليس لديك صلاحية لتعديل هذه المعالجة',
  );
  const save = useSaveTreatment({
    patientId,
    rights,
    refusal: rights.toSave.ok ? undefined : refusal,
    onSave,
    onClose: close,
  });
  // `isOpen`: a new treatment starts at the time when its form is opened.
  // biome-ignore lint/correctness/useExhaustiveDependencies: see above
  const initialValues = useMemo(
    () => (isNew ? { ...newTreatment(rights.ownDoctorId), ...record } : record),
    [record, isNew, rights.ownDoctorId, isOpen],
  );
  const firstField = useRef<{ focus: () => void }>(null);
  return (
    <FormLayer
      {...layer}
      title={isNew ? 'إضافة معالجة' : 'تعديل معالجة'}
      about={usePatientName(patientId)}
      size="lg"
      testID="treatment-form"
      trigger={trigger}
      isOpen={isOpen}
      onOpen={open}
      onClose={close}
      // No initial focus on touch screens: there, a focused field looks as if it had been pressed.
      initialFocusRef={useIsTouch() ? undefined : firstField}
      wrapperProps={{
        initialValues: initialValues ?? undefined,
        // The initial values must stay: only what differs from them is saved, so that changes of colleagues are kept.
        initialValuesEqual: () => true,
        keepDirtyOnReinitialize: true,
        onSubmit: save,
      }}
      footer={rights.toSave.ok ? <Footer /> : isArchived && <UnarchiveFooter patientId={patientId} reason={refusal} />}
    >
      {!rights.toSave.ok && !isArchived && <Text className="mb-3 text-sm text-typography-500">{refusal}</Text>}
      <TreatmentRecordFormContent initialFocusRef={firstField} />
    </FormLayer>
  );
}
