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
  /** Whose treatment it is. */
  patientId: string;
  /** The treatment to edit; with no `id`, what is already known of a new one. */
  initialValues?: TreatmentRecord | null;
  /** Called and waited for after the treatment was saved, before the form closes. */
  onSave?: OnSaveTreatment;
};

/**
 * Adds a treatment of a patient, or edits one.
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
  // Each new treatment begins when its form is opened.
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
      // Under a finger, a field that has the focus looks as if it had been pressed.
      initialFocusRef={useIsTouch() ? undefined : firstField}
      wrapperProps={{
        initialValues: initialValues ?? undefined,
        // What the form was opened with tells what was changed in it, so that colleagues keep their own changes.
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
