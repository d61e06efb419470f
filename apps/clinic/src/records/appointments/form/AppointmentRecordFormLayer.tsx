import type { StoredRow } from '@quorvelane/domain/tables';
import { useMemo, useRef, useState } from 'react';
import { FormLayer } from '../../../components/forms/fieldKit/FormLayer';
import type { ResponsiveLayerProps } from '../../../components/layers/ResponsiveLayer';
import { useOpenState } from '../../../components/layers/useOpenState';
import { useIsTouch } from '../../../components/viewport';
import { confirmAsync } from '../../../library/confirmAsync';
import { useSystem } from '../../../library/data/liveQueries';
import { useTracking } from '../../../library/tracking/useTracking';
import { ArchivedPatientScope } from '../../patients/archive/ArchivedPatientScope';
import type { AppointmentStatus } from '../appointmentStatus';
import { deleteAppointment } from '../writes/deleteAppointment';
import { AppointmentRecordFormContent, type ReadOnlyFields } from './AppointmentRecordFormContent';
import { AppointmentRecordFormFooter } from './AppointmentRecordFormFooter';
import { type AppointmentFormValues, appointmentToFormValues } from './appointmentValues';
import { useAppointmentFormRights } from './useAppointmentFormRights';
import { useSaveAppointment } from './useSaveAppointment';
import { validateAppointment } from './validateAppointment';

type Props = Pick<ResponsiveLayerProps, 'trigger' | 'isOpen' | 'onOpen' | 'onClose' | 'finalFocusRef'> & {
  /** The stored row, kept up to date while the form is open; with no `id`, what is already known of a new appointment. */
  initialValues?: Partial<StoredRow<'patient_appointments'>> | null;
  readOnlyFields?: ReadOnlyFields;
  /** Called after the appointment was stored. */
  onSaved?: () => void;
  /** Called when the patient is taken out of the form; without it, one can only choose another. */
  onPatientClear?: () => void;
};

const DELETE_APPOINTMENT = 'حذف الموعد';

/**
 * Books an appointment, or edits one.
 *
 *     <AppointmentRecordFormLayer
 *       initialValues={{ patient_profile_id: id }}
 *       readOnlyFields={{ patient_profile_id: 'hidden' }}
 *       trigger={(props) => <Button {...props} />}
 *     />
 */
export function AppointmentRecordFormLayer(props: Props) {
  const { id, patient_profile_id } = props.initialValues ?? {};
  /** Of the open form. */
  const [chosenPatientId, setChosenPatientId] = useState<string | null>();
  return (
    <ArchivedPatientScope
      isForm
      patientId={(chosenPatientId === undefined ? patient_profile_id : chosenPatientId) ?? ''}
    >
      <AppointmentForm key={id ?? 'new'} {...props} onPatientChange={setChosenPatientId} />
    </ArchivedPatientScope>
  );
}

type FormProps = Props & { onPatientChange: (patientId: string | null | undefined) => void };

function AppointmentForm({
  initialValues,
  readOnlyFields,
  onSaved,
  onPatientClear,
  onPatientChange,
  trigger,
  finalFocusRef,
  ...openState
}: FormProps) {
  const { db } = useSystem();
  const { trackEvent } = useTracking();
  const stored = initialValues ?? {};
  const { id } = stored;
  const rights = useAppointmentFormRights(stored);
  const isReadOnly = Boolean(id) && !rights.canSaveFor(stored.assigned_organization_member_id);

  const layer = useOpenState(openState);
  /** What could not be saved, while it is taken up again. */
  const [restored, setRestored] = useState<AppointmentFormValues>();
  const isOpen = layer.isOpen || restored !== undefined;
  const close = () => {
    setRestored(undefined);
    layer.close();
  };
  const save = useSaveAppointment({ rights, onClose: close, onRestore: setRestored, onSaved });

  const remove = async (appointmentId: string) => {
    const isAgreed = await confirmAsync({
      title: DELETE_APPOINTMENT,
      message: 'لا يمكن استعادة هذا الموعد بعد حذفه.',
      confirmLabel: DELETE_APPOINTMENT,
      isDestructive: true,
    });
    if (!isAgreed) return;
    await deleteAppointment(db, appointmentId);
    trackEvent('appointment:deleted', { appointmentId });
    close();
  };

  const values = useMemo(() => appointmentToFormValues(initialValues ?? {}), [initialValues]);
  const firstField = useRef<{ focus: () => void }>(null);
  return (
    <FormLayer
      title={id ? 'تعديل الموعد' : 'موعد جديد'}
      size="lg"
      className={isReadOnly ? undefined : 'md:max-w-[900px]'}
      useScrollView={false}
      testID="appointment-form"
      trigger={trigger}
      isOpen={isOpen}
      onOpen={layer.open}
      onClose={close}
      // Under a finger, a field that has the focus looks as if it had been pressed.
      initialFocusRef={useIsTouch() ? undefined : firstField}
      finalFocusRef={finalFocusRef}
      wrapperProps={{
        initialValues: values,
        // The content follows the stored row itself.
        initialValuesEqual: () => true,
        keepDirtyOnReinitialize: true,
        validate: (entered) => validateAppointment(entered),
        onSubmit: save,
      }}
      footer={
        <AppointmentRecordFormFooter
          appointmentId={id}
          currentStatus={(stored.status as AppointmentStatus | null) ?? undefined}
          startsAt={stored.starts_at}
          endsAt={stored.ends_at}
          isReadOnly={isReadOnly}
          onDelete={id ? () => remove(id) : undefined}
        />
      }
    >
      <AppointmentRecordFormContent
        initialFocusRef={firstField}
        stored={values}
        restored={restored}
        rights={rights}
        isReadOnly={isReadOnly}
        readOnlyFields={readOnlyFields}
        onPatientChange={onPatientChange}
        onPatientClear={onPatientClear}
      />
    </FormLayer>
  );
}
