import type { FormApi } from 'final-form';
import { useMemo, useRef } from 'react';
import type { TextInput } from 'react-native';
import { Footer, FormLayer } from '../../../components/forms/fieldKit/FormLayer';
import type { ResponsiveLayerProps } from '../../../components/layers/ResponsiveLayer';
import { useOpenState } from '../../../components/layers/useOpenState';
import { useCan } from '../../../library/permissions/useCan';
import { useOrganization } from '../../../library/user/organizationContext';
import { PatientRecordFormContent } from './PatientRecordFormContent';
import { type PatientFormValues, type PatientRecord, toFormValues } from './patientRecord';
import { type OnSavePatient, useSavePatient } from './useSavePatient';

type Props = Pick<ResponsiveLayerProps, 'trigger' | 'isOpen' | 'onOpen' | 'onClose' | 'finalFocusRef'> & {
  /** The patient to edit; with no `id`, what is already known of a new one. */
  initialValues?: PatientRecord | null;
  /** Called and waited for after the patient was saved, before the form closes. */
  onSave?: OnSavePatient;
};

/**
 * Adds a patient, or edits one.
 *
 *     <PatientRecordFormLayer trigger={(props) => <Button {...props} />} onSave={({ patientId }) => show(patientId)} />
 */
export const PatientRecordFormLayer = (props: Props) => (
  <PatientForm key={props.initialValues?.id ?? 'new'} {...props} />
);

function PatientForm({ initialValues: record, onSave, trigger, finalFocusRef, ...openState }: Props) {
  const { isOpen, open, close } = useOpenState(openState);
  const { organizationId } = useOrganization();
  const isNew = !record?.id;
  const { ok: isEditable } = useCan({ on: 'patients', action: isNew ? 'add' : 'edit' });
  const save = useSavePatient({ isEditable, onSave, onClose: close });
  const initialValues = useMemo(() => toFormValues(record), [record]);
  const firstField = useRef<TextInput>(null);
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
        // What the form was opened with tells what was changed in it, so that colleagues keep their own changes.
        initialValuesEqual: () => true,
        onSubmit: (values, form) => save(values as PatientFormValues, form as unknown as FormApi),
      }}
      footer={isEditable && <Footer />}
    >
      <PatientRecordFormContent initialFocusRef={firstField} organizationId={organizationId} isEditable={isEditable} />
    </FormLayer>
  );
}
