import type { StoredRow } from '@quorvelane/domain/tables';
import { useMemo, useRef, useState } from 'react';
import type { TextInput } from 'react-native';
import { ThemedSuspenseAndErrorBoundary } from '#/components/boundaries/ThemedSuspenseAndErrorBoundary';
import { FormLayer } from '#/components/forms/fieldKit/FormLayer';
import type { ResponsiveLayerProps } from '#/components/layers/ResponsiveLayer';
import { useOpenState } from '#/components/layers/useOpenState';
import { useRefusalText } from '#/components/permissions/useRefusalText';
import { useIsTouch } from '#/components/viewport';
import { ArchivedPatientScope, useIsPatientArchived } from '#/records/patients/archive/ArchivedPatientScope';
import { UnarchiveFooter } from '#/records/patients/form/UnarchiveFooter';
import { usePatientName } from '#/records/patients/usePatientName';
import type { AppointmentStatus } from '../appointmentStatus';
import { AppointmentFormReader } from './AppointmentFormReader';
import { AppointmentRecordFormContent, type ReadOnlyFields } from './AppointmentRecordFormContent';
import { AppointmentRecordFormFooter } from './AppointmentRecordFormFooter';
import { type AppointmentFormValues, appointmentToFormValues } from './appointmentValues';
import { useAppointmentFormRights } from './useAppointmentFormRights';
import { useDeleteAppointment } from './useDeleteAppointment';
import { useGivenRecord } from './useGivenRecord';
import { type SavedAppointment, useSaveAppointment } from './useSaveAppointment';
import { validateAppointment } from './validateAppointment';

type Appointment = Partial<StoredRow<'patient_appointments'>>;

type Props = Pick<ResponsiveLayerProps, 'trigger' | 'isOpen' | 'onOpen' | 'onClose' | 'finalFocusRef'> & {
  /** The row as it is stored, also while the form is open; with no `id`, what is already known of a new appointment. */
  initialValues?: Appointment | null;
  readOnlyFields?: ReadOnlyFields;
  /** Whether somebody has settled how long a new appointment takes, as by drawing it in the calendar. */
  isDurationSet?: boolean;
  /** The day from which on times are suggested for a new appointment; today by default. */
  anchorDay?: Date;
  /** Called after the appointment was stored. */
  onSaved?: () => void;
  /** Whether to say in words that a new appointment was booked, since nothing else shows it. Moves are always told. */
  isConfirmed?: boolean | ((saved: SavedAppointment) => Promise<boolean>);
  /** Called when the patient is taken out of the form; without it, one can only choose another. */
  onPatientClear?: () => void;
};

/**
 * Books an appointment, or edits one.
 *
 *     <AppointmentRecordFormLayer
 *       initialValues={{ patient_profile_id: id }}
 *       readOnlyFields={{ patient_profile_id: 'hidden' }}
 *       trigger={(props) => <Button {...props} />}
 *     />
 */
export function AppointmentRecordFormLayer({ initialValues, ...props }: Props) {
  const { isOpen, open, close } = useOpenState(props);
  const appointment = useGivenRecord(initialValues, isOpen);
  /** The patient in the open form; undefined while it is closed. */
  const [chosenPatientId, setChosenPatientId] = useState<string | null>();
  const patientId = chosenPatientId === undefined ? appointment?.patient_profile_id : chosenPatientId;
  return (
    <ArchivedPatientScope isForm patientId={patientId ?? ''}>
      <AppointmentFormReader />
      <AppointmentForm
        key={appointment?.id ?? 'new'}
        {...props}
        isOpen={isOpen}
        onOpen={open}
        onClose={close}
        appointment={appointment}
        patientId={patientId}
        onPatientChange={setChosenPatientId}
      />
    </ArchivedPatientScope>
  );
}

type FormProps = Omit<Props, 'initialValues'> & {
  isOpen: boolean;
  onOpen: () => void;
  onClose: () => void;
  appointment: Appointment | undefined;
  patientId: string | null | undefined;
  onPatientChange: (patientId: string | null | undefined) => void;
};

const NOTHING_YET: Appointment = {};

function AppointmentForm({
  appointment = NOTHING_YET,
  patientId,
  readOnlyFields,
  isDurationSet = false,
  anchorDay,
  onSaved,
  isConfirmed = false,
  onPatientClear,
  onPatientChange,
  ...layer
}: FormProps) {
  const { id, status, starts_at, ends_at } = appointment;
  const rights = useAppointmentFormRights(appointment);
  const decision = rights.decide(appointment.assigned_organization_member_id);
  const refusal = useRefusalText(
    decision.kind === 'denied' ? decision.reasons : [],
    id ? 'ليس لديك صلاحية لتعديل هذا الموعد' : 'ليس لديك صلاحية لإضافة موعد',
  );
  const isReadOnly = Boolean(id) && decision.kind === 'denied';
  const isArchived = useIsPatientArchived();

  /** What a failed save had tried to write, once the user has reopened the form with it. */
  const [restored, setRestored] = useState<AppointmentFormValues>();
  const close = () => {
    setRestored(undefined);
    layer.onClose();
  };
  const save = useSaveAppointment({ rights, onClose: close, onRestore: setRestored, onSaved, isConfirmed });
  const remove = useDeleteAppointment(close);

  const stored = useMemo(() => appointmentToFormValues(appointment), [appointment]);
  // The title names the patient only where the field for the patient is hidden.
  const isPatientHidden = readOnlyFields?.patient_profile_id === 'hidden';
  // Whoever books only for themselves gets no field that names the doctor.
  const newTitle = rights.canAssignOthers ? 'موعد جديد' : 'موعد جديد في جدولك';
  const firstField = useRef<TextInput>(null);
  return (
    <FormLayer
      {...layer}
      isOpen={layer.isOpen || restored !== undefined}
      onClose={close}
      title={!id ? newTitle : isReadOnly ? 'الموعد' : 'تعديل الموعد'}
      about={usePatientName(isPatientHidden ? patientId : undefined)}
      size="lg"
      className={isReadOnly ? undefined : 'lg:max-w-[900px]'}
      useScrollView={false}
      testID="appointment-form"
      // On a touch screen, a focused field looks as if it had been pressed.
      initialFocusRef={useIsTouch() ? undefined : firstField}
      wrapperProps={{
        initialValues: stored,
        // The content follows the stored row itself.
        initialValuesEqual: () => true,
        keepDirtyOnReinitialize: true,
        validate: (entered) => validateAppointment(entered),
        onSubmit: save,
      }}
      footer={
        isArchived && !id && patientId ? (
          <UnarchiveFooter patientId={patientId} reason={refusal} />
        ) : (
          <AppointmentRecordFormFooter
            appointmentId={id}
            currentStatus={(status as AppointmentStatus | null) ?? undefined}
            startsAt={starts_at}
            endsAt={ends_at}
            isReadOnly={isReadOnly}
            onDelete={id ? () => void remove(id) : undefined}
          />
        )
      }
    >
      {/* Without this boundary, the whole page would be hidden while the form waits for rows, and lose the focus. */}
      <ThemedSuspenseAndErrorBoundary>
        <AppointmentRecordFormContent
          initialFocusRef={firstField}
          stored={stored}
          restored={restored}
          rights={rights}
          refusal={isReadOnly ? refusal : undefined}
          readOnlyFields={readOnlyFields}
          // Choosing a treatment must not change how long a stored appointment takes.
          isDurationSet={isDurationSet || Boolean(id)}
          anchorDay={anchorDay}
          onPatientChange={onPatientChange}
          onPatientClear={onPatientClear}
          onClose={close}
        />
      </ThemedSuspenseAndErrorBoundary>
    </FormLayer>
  );
}
