/*
 * Lays out the fields of a patient's record. The fields take no values or change handlers here;
 * they are tied to the surrounding form by name, so this has to be rendered inside one. The first
 * name is the one field given the required validator.
 */
import { type RefObject, Suspense } from 'react';
import { type TextInput, View } from 'react-native';
import { PlainDateTextField } from '../../../components/forms/fieldKit/dateFields';
import { PhoneNumberArrayField } from '../../../components/forms/fieldKit/phoneFields';
import { TextAreaField, TextField } from '../../../components/forms/fieldKit/textFields';
import { RadioGroupField } from '../../../components/forms/fieldKit/valueFields';
import { required } from '../../../components/forms/validators';
import { PatientLabelsField } from '../labels/PatientLabelsField';
import { ReminderConsentSection } from './ReminderConsentSection';

/**
 * The values are the codes that the export of patients translates too, so a new one belongs in
 * both places.
 */
const GENDERS = [
  { value: 'm', label: 'ذكر' },
  { value: 'f', label: 'أنثى' },
];

type Props = {
  /**
   * Attached to the first name, so whoever opens the form can put the focus there.
   */
  initialFocusRef: RefObject<TextInput | null>;
  organizationId: string;
  /** Whether the member may save; else everything can only be read. */
  isEditable: boolean;
};

/**
 * The reminder section may suspend. Its own boundary, which has no fallback, keeps the other
 * fields on screen and shows nothing in its place until it is ready.
 */
export function PatientRecordFormContent({ initialFocusRef, organizationId, isEditable }: Props) {
  const readOnly = !isEditable;
  return (
    <View>
      <TextField
        ref={initialFocusRef}
        name="first_name"
        label="الاسم الأول"
        validate={required}
        readOnly={readOnly}
        testID="patient-first-name"
      />
      <TextField name="last_name" label="الكنية" readOnly={readOnly} testID="patient-last-name" />
      <PhoneNumberArrayField multiple optional readOnly={readOnly} testID="patient-phone" />
      <TextField name="org_local_id" label="رقم الملف" readOnly={readOnly} testID="patient-file-number" />
      <PlainDateTextField name="date_of_birth" label="تاريخ الميلاد" isClearable readOnly={readOnly} />
      <RadioGroupField name="gender" label="الجنس" options={GENDERS} readOnly={readOnly} />
      <PatientLabelsField organizationId={organizationId} readOnly={readOnly} />
      <TextField name="address" label="العنوان" readOnly={readOnly} />
      <TextAreaField name="note" label="ملاحظات" readOnly={readOnly} testID="patient-note" />
      <Suspense>
        <ReminderConsentSection isEditable={isEditable} />
      </Suspense>
    </View>
  );
}
