import { useCallback, useMemo, useRef } from 'react';
import type { TextInput } from 'react-native';
import { Footer, FormLayer } from '#/components/forms/fieldKit/FormLayer';
import type { ResponsiveLayerProps } from '#/components/layers/ResponsiveLayer';
import { useOpenState } from '#/components/layers/useOpenState';
import { useRefusalText } from '#/components/permissions/useRefusalText';
import { Text } from '#/components/Text';
import { useIsTouch } from '#/components/viewport';
import { useCan } from '#/library/permissions/useCan';
import { useOrganization } from '#/library/user/organizationContext';
import { ArchivedPatientScope, useIsPatientArchived } from '../archive/ArchivedPatientScope';
import { PatientRecordFormContent } from './PatientRecordFormContent';
import { type PatientRecord, toFormValues } from './patientRecord';
import { UnarchiveFooter } from './UnarchiveFooter';
import { type OnSavePatient, useSavePatient } from './useSavePatient';

type Props = Pick<ResponsiveLayerProps, 'trigger' | 'isOpen' | 'onOpen' | 'onClose' | 'finalFocusRef'> & {
  /** The patient to edit; without an `id`, the initial values of a new one. */
  initialValues?: PatientRecord | null;
  /** Called after the patient was saved. The form closes once its promise resolves. */
  onSave?: OnSavePatient;
};

/**
 * Adds a patient, or edits one.
 *
 *     <PatientRecordFormLayer trigger={(props) => <Button {...props} />} onSave={({ patientId }) => show(patientId)} />
 */
export const PatientRecordFormLayer = (props: Props) => (
  <ArchivedPatientScope isForm patientId={props.initialValues?.id ?? ''}>
    <PatientForm key={props.initialValues?.id ?? 'new'} {...props} />
  </ArchivedPatientScope>
);

function PatientForm({ initialValues: record, onSave, trigger, finalFocusRef, ...openState }: Props) {
  const { isOpen, open, close } = useOpenState(openState);
  const { organizationId } = useOrganization();
  const isNew = !record?.id;
  const isArchived = useIsPatientArchived();
  const { ok: isEditable, reasons } = useCan({ on: 'patients', action: isNew ? 'add' : 'edit' });
  const refusal = useRefusalText(reasons, 'ليس لديك صلاحية لتعديل بيانات المرضى');
  const save = useSavePatient({ refusal: isEditable ? undefined : refusal, onSave, onClose: close });
  const initialValues = useMemo(() => toFormValues(record), [record]);
  const firstField = useRef<{ focus: () => void }>(null);
  const isTouch = useIsTouch();
  const isTypedOver = isNew && !isTouch;
  const nameRef = useCallback(
    (field: TextInput | null) => {
      const focus = () => {
        // As after Tab: a name that was searched for gives way to one that is typed without looking.
        if (isTypedOver) (field as Partial<HTMLInputElement> | null)?.select?.();
        field?.focus();
      };
      firstField.current = field && { focus };
    },
    [isTypedOver],
  );
  return (
    <FormLayer
      title={isNew ? 'إضافة مريض' : 'تعديل مريض'}
      size="lg"
      testID="patient-form"
      trigger={trigger}
      isOpen={isOpen}
      onOpen={open}
      onClose={close}
      initialFocusRef={firstField}
      finalFocusRef={finalFocusRef}
      wrapperProps={{
        initialValues,
        // The initial values must stay: only what differs from them is saved, so that changes of colleagues are kept.
        initialValuesEqual: () => true,
        onSubmit: save,
      }}
      footer={isEditable ? <Footer /> : isArchived && <UnarchiveFooter patientId={record?.id ?? ''} reason={refusal} />}
    >
      {!isEditable && !isArchived && <Text className="mb-3 text-sm text-typography-500">{refusal}</Text>}
      <PatientRecordFormContent initialFocusRef={nameRef} organizationId={organizationId} isEditable={isEditable} />
    </FormLayer>
  );
}
