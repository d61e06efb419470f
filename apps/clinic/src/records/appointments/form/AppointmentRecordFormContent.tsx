import { type ReactNode, type Ref, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { useForm } from 'react-final-form';
import { ScrollView, View } from 'react-native';
import { FieldMessage } from '../../../components/Field';
import { PlainDateField, PlainTimeField } from '../../../components/forms/fieldKit/dateFields';
import { TextAreaField } from '../../../components/forms/fieldKit/textFields';
import { useFieldErrors } from '../../../components/forms/fieldKit/useFieldErrors';
import { useFormValue } from '../../../components/forms/fieldKit/useFormValue';
import { required } from '../../../components/forms/validators';
import { useIsPainted } from '../../../components/useIsPainted';
import { useIsMobile, useViewport } from '../../../components/viewport';
import { useLocale } from '../../../library/locale/LocaleProvider';
import { useOrganization } from '../../../library/user/organizationContext';
import { noonOf, type PlainDate, Temporal } from '../../../utils/plainDates';
import { PatientComboboxField } from '../../patients/pickers/PatientComboboxField';
import { SuggestionsSection } from '../suggestions/SuggestionsSection';
import { SuggestStartTimes } from '../suggestions/SuggestStartTimes';
import { AppointmentTreatmentField } from './AppointmentTreatmentField';
import type { AppointmentFormValues } from './appointmentValues';
import { ConflictWarnings } from './ConflictWarnings';
import { DoctorAndChair } from './DoctorAndChair';
import { DurationField } from './DurationField';
import { TreatmentDurationMemory } from './duration/TreatmentDurationMemory';
import { logger } from './logger';
import type { AppointmentFormRights } from './useAppointmentFormRights';
import { useFollowStoredAppointment } from './useFollowStoredAppointment';

/** What the page around the form says already, or has settled. */
export type ReadOnlyFields = Partial<Record<'patient_profile_id' | 'treatment_id', 'hidden' | 'disabled'>>;

type Props = {
  initialFocusRef: Ref<{ focus: () => void }>;
  stored: AppointmentFormValues;
  /** What somebody entered before and could not save. */
  restored: AppointmentFormValues | undefined;
  rights: AppointmentFormRights;
  isReadOnly: boolean;
  readOnlyFields?: ReadOnlyFields;
  onPatientChange: (patientId: string | null | undefined) => void;
  onPatientClear?: () => void;
};

/** Within these nobody wonders which year is meant. */
const DAYS_OF_THE_SAME_YEAR = 180;

/** What there is to say about an appointment. It stands in a form that holds `AppointmentFormValues`. */
export function AppointmentRecordFormContent({
  initialFocusRef,
  stored,
  restored,
  rights,
  isReadOnly,
  readOnlyFields = {},
  onPatientChange,
  onPatientClear,
}: Props) {
  const { organizationId } = useOrganization();
  const { chipDateFormatterOf } = useLocale();
  const formatDate = (date: PlainDate) => {
    const withYear = Math.abs(Temporal.Now.plainDateISO().until(date).days) > DAYS_OF_THE_SAME_YEAR;
    return chipDateFormatterOf({ withYear }).format(noonOf(date)).replaceAll('،', '');
  };
  const patientId = useFormValue<string>('patient_profile_id');
  useFollowStoredAppointment(stored, restored);
  useOwnTreatment();
  const tellPatient = useEffectEvent(onPatientChange);
  useEffect(() => tellPatient(patientId ?? null), [patientId]);
  useEffect(() => () => tellPatient(undefined), []);

  // Whoever opens the form sees its fields first.
  const isAssisted = useIsPainted() && !isReadOnly;
  const isHidden = (name: keyof ReadOnlyFields) => readOnlyFields[name] === 'hidden';
  return (
    <Columns
      main={
        <>
          {!isHidden('patient_profile_id') && (
            <View>
              <PatientComboboxField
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
              <Errors of={['patient_profile_id']} />
            </View>
          )}
          {!isHidden('treatment_id') && (
            <AppointmentTreatmentField readOnly={isReadOnly || readOnlyFields.treatment_id === 'disabled'} />
          )}
          <DoctorAndChair stored={stored} rights={rights} isReadOnly={isReadOnly} />
          <View>
            <View className="flex-row gap-2">
              <View className="min-w-0 flex-5">
                <PlainDateField
                  name="starts_at_date"
                  label="التاريخ"
                  placeholder="اختر"
                  isNarrow
                  formatValue={formatDate}
                  isValidatable={false}
                  readOnly={isReadOnly}
                  testID="appointment-date"
                />
              </View>
              <View className="min-w-0 flex-4">
                <PlainTimeField
                  name="starts_at_time"
                  label="الوقت"
                  placeholder="اختر"
                  isNarrow
                  isValidatable={false}
                  readOnly={isReadOnly}
                  testID="appointment-time"
                />
              </View>
              <View className="min-w-0 flex-5">
                <DurationField readOnly={isReadOnly} />
              </View>
            </View>
            <Errors of={['starts_at_date', 'starts_at_time', 'duration_hours', 'duration_minutes']} />
          </View>
          {isAssisted && (
            <>
              <ConflictWarnings />
              <TreatmentDurationMemory />
              <SuggestStartTimes autoSuggestStartTime={!stored.starts_at_date} />
            </>
          )}
        </>
      }
      aside={!isReadOnly && (isAssisted ? <SuggestionsSection /> : null)}
      notes={
        <TextAreaField
          name="notes"
          label="ملاحظات"
          isValidatable={false}
          readOnly={isReadOnly}
          testID="appointment-notes"
        />
      }
    />
  );
}

/** Every change of the patient takes away a treatment that was the former one's. */
const useOwnTreatment = () => {
  const form = useForm();
  const patientId = useFormValue<string>('patient_profile_id') ?? null;
  const treatmentId = useFormValue<string>('treatment_id') ?? null;
  const before = useRef({ patientId, treatmentId });
  useLayoutEffect(() => {
    const isForeign = before.current.patientId !== patientId && before.current.treatmentId === treatmentId;
    before.current = { patientId, treatmentId };
    if (isForeign && treatmentId) form.change('treatment_id', null);
  }, [form, patientId, treatmentId]);
};

/** They need no room while there are none. */
const Errors = ({ of: names }: { of: readonly string[] }) => {
  const errors = useFieldErrors();
  return names.map(
    (name) => errors[name] && <FieldMessage key={name} error={errors[name]} className="mt-1 mb-0 min-h-0" />,
  );
};

type ColumnsProps = {
  main: ReactNode;
  /** What helps to find a time; false where nobody looks for one. */
  aside: ReactNode | false;
  notes: ReactNode;
};

/** One below the other; where there is room, what helps to find a time stands beside the fields. */
function Columns({ main, aside, notes }: ColumnsProps) {
  const isMobile = useIsMobile();
  const { height } = useViewport();
  if (isMobile) {
    return (
      <ScrollView
        keyboardShouldPersistTaps="handled"
        style={{ height: height * 0.76 }}
        className="min-h-0 shrink grow-0"
        contentContainerClassName="gap-3 p-4 pt-1"
      >
        {main}
        {aside}
        {notes}
      </ScrollView>
    );
  }
  return (
    <View className="min-h-0 shrink flex-row border-outline-200 border-t">
      <View className="min-w-0 flex-1">
        <ScrollView keyboardShouldPersistTaps="handled" contentContainerClassName="gap-4 px-5 py-4">
          {main}
          {notes}
        </ScrollView>
      </View>
      {aside !== false && (
        <View className="w-[372px] shrink-0 border-outline-200 border-s">
          <ScrollView keyboardShouldPersistTaps="handled" contentContainerClassName="px-5 py-2">
            {aside}
          </ScrollView>
        </View>
      )}
    </View>
  );
}
