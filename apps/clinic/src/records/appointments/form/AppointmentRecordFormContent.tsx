/*
 * Builds the fields of an appointment and hands them to `AppointmentFormColumns` as main part,
 * aside and notes. The values live in the surrounding form; what goes up from here is the current
 * patient, which the form's layer needs for its archive scope and title. A refusal turns the
 * fields read-only and leaves out warnings and suggestions. Initial focus goes to the first field
 * that is shown.
 */
import { type Ref, useEffect, useEffectEvent } from 'react';
import { type TextInput, View } from 'react-native';
import { TextAreaField } from '#/components/forms/fieldKit/textFields';
import { required } from '#/components/forms/validators';
import { Text } from '#/components/Text';
import { useIsPainted } from '#/components/useIsPainted';
import { useOrganization } from '#/library/user/organizationContext';
import { PatientComboboxField } from '#/records/patients/pickers/PatientComboboxField';
import { SuggestionsSection } from '../suggestions/SuggestionsSection';
import { SuggestStartTimes } from '../suggestions/SuggestStartTimes';
import { AppointmentFormColumns } from './AppointmentFormColumns';
import { AppointmentTreatmentField } from './AppointmentTreatmentField';
import type { AppointmentFormValues } from './appointmentValues';
import { ConflictAlternatives, ConflictWarnings } from './ConflictWarnings';
import { DoctorAndChair } from './DoctorAndChair';
import { TreatmentDurationMemory } from './duration/TreatmentDurationMemory';
import { FieldErrors } from './FieldErrors';
import { HiddenVisitsNote } from './HiddenVisitsNote';
import { logger } from './logger';
import { PatientPageButton } from './PatientPageButton';
import { StartAndDuration } from './StartAndDuration';
import type { AppointmentFormRights } from './useAppointmentFormRights';
import { useFollowStoredAppointment } from './useFollowStoredAppointment';
import { usePatientOfClinic } from './usePatientOfClinic';

/** Fields that the page around the form shows already (`hidden`), or whose value is settled (`disabled`). */
export type ReadOnlyFields = Partial<Record<'patient_profile_id' | 'treatment_id', 'hidden' | 'disabled'>>;

type Props = {
  initialFocusRef: Ref<TextInput>;
  /**
   * An `id` in it marks a stored appointment, which gets the button to the patient's page.
   */
  stored: AppointmentFormValues;
  /** What somebody entered before and could not save. */
  restored: AppointmentFormValues | undefined;
  rights: AppointmentFormRights;
  /** Why nothing can be changed. */
  refusal?: string;
  readOnlyFields?: ReadOnlyFields;
  isDurationSet: boolean;
  anchorDay?: Date;
  /**
   * Gets null while the open form has no patient, and undefined once the form's content is gone.
   */
  onPatientChange: (patientId: string | null | undefined) => void;
  /**
   * Its mere presence makes the patient field clearable.
   */
  onPatientClear?: () => void;
  onClose: () => void;
};

/** The fields of an appointment, within a form that holds `AppointmentFormValues`. */
export function AppointmentRecordFormContent({
  initialFocusRef,
  stored,
  restored,
  rights,
  refusal,
  readOnlyFields = {},
  isDurationSet,
  anchorDay,
  onPatientChange,
  onPatientClear,
  onClose,
}: Props) {
  const { organizationId } = useOrganization();
  useFollowStoredAppointment(stored, restored);
  // Only a new appointment hands over its prefilled patient here; a stored one passes null.
  const patientId = usePatientOfClinic(stored.id ? null : stored.patient_profile_id);
  // An effect event calls the newest callback without being a dependency, so the effect below runs
  // when the patient changes, not when the parent passes a new function.
  const reportPatient = useEffectEvent(onPatientChange);
  useEffect(() => reportPatient(patientId), [patientId]);
  // Runs on unmount only. The layer reads undefined as "closed" and falls back to the
  // appointment's own patient; null would leave it with no patient at all.
  useEffect(() => () => reportPatient(undefined), []);

  const isReadOnly = refusal !== undefined;
  // A hidden patient field still appears while there is no patient: the field is required, and
  // otherwise nobody could fill it in.
  const isPatientShown = readOnlyFields.patient_profile_id !== 'hidden' || !patientId;
  const isTreatmentShown = readOnlyFields.treatment_id !== 'hidden';
  // Warnings and suggestions come after the first paint, so that the fields appear sooner.
  const isAssisted = useIsPainted() && !isReadOnly;
  // The aside has three cases. False, for a read-only form, removes the side column and its fixed
  // height. Null, before the first paint, keeps the column's 372 pixels free in a wide window, so
  // the fields don't shift when the suggestions arrive. After that, the suggestions fill it.
  return (
    <AppointmentFormColumns
      main={
        <>
          <ConflictAlternatives />
          {refusal && <Text className="text-sm text-typography-500">{refusal}</Text>}
          {isPatientShown && (
            <View>
              <PatientComboboxField<AppointmentFormValues>
                ref={initialFocusRef}
                name="patient_profile_id"
                organizationId={organizationId}
                keepPatientId={stored.patient_profile_id}
                validate={required}
                isValidatable={false}
                readOnly={isReadOnly || readOnlyFields.patient_profile_id === 'disabled'}
                clearable={onPatientClear !== undefined}
                onChoose={(patient) => !patient && onPatientClear?.()}
                logger={logger}
                testID="appointment-patient"
              />
              <FieldErrors of={['patient_profile_id']} />
              {stored.id && patientId && <PatientPageButton patientId={patientId} onClose={onClose} />}
            </View>
          )}
          {isTreatmentShown && (
            <AppointmentTreatmentField
              ref={isPatientShown ? undefined : initialFocusRef}
              readOnly={isReadOnly || readOnlyFields.treatment_id === 'disabled'}
            />
          )}
          <DoctorAndChair
            ref={isPatientShown || isTreatmentShown ? undefined : initialFocusRef}
            stored={stored}
            rights={rights}
            isReadOnly={isReadOnly}
          >
            {(ref) => <StartAndDuration ref={ref} readOnly={isReadOnly} />}
          </DoctorAndChair>
          {isAssisted && (
            <>
              <ConflictWarnings />
              <HiddenVisitsNote />
              <TreatmentDurationMemory isDurationSet={isDurationSet} />
              <SuggestStartTimes anchorDay={anchorDay} autoSuggestStartTime={!stored.starts_at_date} />
            </>
          )}
        </>
      }
      aside={!isReadOnly && (isAssisted ? <SuggestionsSection /> : null)}
      notes={
        <View>
          <TextAreaField<AppointmentFormValues>
            name="notes"
            label="ملاحظات"
            isOptional
            isValidatable={false}
            readOnly={isReadOnly}
            testID="appointment-notes"
          />
          <FieldErrors of={['notes']} />
        </View>
      }
    />
  );
}
