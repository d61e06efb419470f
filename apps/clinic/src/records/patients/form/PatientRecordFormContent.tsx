/*
 * Lays out the fields of the patient form and checks the names and the birth date. Each field
 * finds its value by name in the surrounding react-final-form form, so this must be rendered
 * inside one. Saving is up to that form; `isEditable` only makes the fields read-only here. The
 * phone and file number fields also show who else has the typed number. The order of the fields is
 * the order in which Tab visits them, which the tests rely on.
 */
import type { ReactNode, Ref } from 'react';
import { useForm } from 'react-final-form';
import { type TextInput, View } from 'react-native';
import { Field } from '#/components/Field';
import { fieldButtonKeys } from '#/components/fieldButton';
import { PlainDateTextField } from '#/components/forms/fieldKit/dateFields';
import { FormField } from '#/components/forms/fieldKit/FormField';
import { PhoneNumberArrayField } from '#/components/forms/fieldKit/phoneFields';
import { TextAreaField, TextField } from '#/components/forms/fieldKit/textFields';
import { required } from '#/components/forms/validators';
import { useOpenState } from '#/components/layers/useOpenState';
import { QuickActionPillSegmentedToggle } from '#/components/pills/QuickActionPillSegmentedToggle';
import { useLocale } from '#/library/locale/LocaleProvider';
import { withLocalDigits } from '#/library/locale/withLocalDigits';
import { Temporal } from '#/utils/plainDates';
import { tidyLine } from '#/utils/tidyLine';
import { PatientIdScanLayer } from '../idCard/PatientIdScanLayer';
import { PatientLabelsField } from '../labels/PatientLabelsField';
import { nameGender } from '../nameGender';
import { OthersWithNumber } from './OthersWithNumber';
import type { PatientFormValues } from './patientRecord';
import { ReminderConsentSection } from './ReminderConsentSection';

/**
 * The empty string is the choice for no gender. The toggle shows a missing value as '', so a
 * patient whose gender is null has the third option selected.
 */
const GENDERS = [
  { value: 'm', label: nameGender('m') },
  { value: 'f', label: nameGender('f') },
  { value: '', label: nameGender('unset') },
];

/**
 * Whoever pays without looking, and misspells the name, types the amount into this form. Names that are stored already
 * stay, such as the 2 that tells a patient from a namesake.
 */
const validateLetters =
  ({ id, first_name, last_name }: PatientFormValues) =>
  (name: string | null | undefined) =>
    !name?.trim() || /\p{L}/u.test(name) || (id && [first_name, last_name].includes(name))
      ? undefined
      : 'اكتب الاسم بالحروف';

/**
 * Dates in ISO format sort as text in the order of time, so comparing strings is enough:
 * '2031-01-01' is greater than '2030-12-31' and would be refused on that day. Today passes, and so
 * does an empty date. The date isn't parsed, so a stored one that doesn't exist, such as
 * '1990-02-31', doesn't block the saving of other changes.
 */
const validateBirthDate = (date: string | null | undefined) =>
  date && date > Temporal.Now.plainDateISO().toString() ? 'هذا التاريخ لم يأتِ بعد' : undefined;

/** Two fields, side by side where there is room. */
const Pair = ({ children }: { children: readonly [ReactNode, ReactNode] }) => (
  <View className="flex-row flex-wrap gap-x-4">
    <View className="min-w-0 shrink grow basis-56">{children[0]}</View>
    <View className="min-w-0 shrink grow basis-56">{children[1]}</View>
  </View>
);

type Props = {
  /**
   * Goes to the first name, the field that has the focus when the form opens.
   */
  initialFocusRef: Ref<TextInput>;
  /**
   * Needed by the labels field alone.
   */
  organizationId: string;
  /** Whether the member may save; otherwise all fields are read-only. */
  isEditable: boolean;
};

/**
 * The wrapper with the button keys surrounds just the two names, so Alt+ArrowDown opens the ID
 * scanner from there, while the phone fields use the same keys for their own button.
 */
export function PatientRecordFormContent({ initialFocusRef, organizationId, isEditable }: Props) {
  // Shows a file number in the clinic's digits, as '٢٠٢٤/١٧-B' for a stored '2024/17-B'.
  const { numberFormatter } = useLocale();
  // Shared by the keys on the names and the scanner's own button, so that both open the same
  // layer.
  const scanner = useOpenState({});
  // `getState` reads the initial values without subscribing to the form, which is enough because
  // the layer never lets them change while the form is open. For a stored patient with the last
  // name '2', both name fields accept '2' but still refuse '27'. A new patient has no `id`, so
  // that even a name the form was opened with needs a letter.
  const validateName = validateLetters(useForm<PatientFormValues>().getState().initialValues as PatientFormValues);
  const readOnly = !isEditable;
  // Spread into the fields that may stay empty. The first name takes `readOnly` alone, as it is
  // required.
  const optional = { isOptional: true, readOnly };
  return (
    <View>
      <View {...fieldButtonKeys(scanner.open, readOnly)}>
        <Pair>
          <TextField<PatientFormValues>
            ref={initialFocusRef}
            name="first_name"
            label="الاسم الأول"
            // A name of invisible characters only counts as empty.
            validate={(name) => required(tidyLine(name ?? '')) ?? validateName(name)}
            readOnly={readOnly}
            testID="patient-first-name"
          />
          <View className="flex-row gap-2">
            <View className="min-w-0 flex-1">
              <TextField<PatientFormValues>
                name="last_name"
                label="الكنية"
                validate={validateName}
                {...optional}
                testID="patient-last-name"
              />
            </View>
            <Field label="الهوية">
              {() => (
                <PatientIdScanLayer
                  isOpen={scanner.isOpen}
                  onOpen={scanner.open}
                  onClose={scanner.close}
                  disabled={readOnly}
                />
              )}
            </Field>
          </View>
        </Pair>
      </View>
      <PhoneNumberArrayField<PatientFormValues>
        name="phone_numbers"
        multiple
        optional
        readOnly={readOnly}
        helperOf={(name) => <OthersWithNumber name={name} kind="phone" />}
        testID="patient-phone"
      />
      <ReminderConsentSection isEditable={isEditable} />
      <Pair>
        <PlainDateTextField<PatientFormValues>
          name="date_of_birth"
          label="تاريخ الميلاد"
          validate={validateBirthDate}
          tense="birth"
          isClearable
          quickPills={[]}
          {...optional}
          testID="patient-birth-date"
        />
        <FormField<PatientFormValues, string> name="gender" label="الجنس" {...optional}>
          {({ value, onChange, isReadOnly, label }) => (
            <QuickActionPillSegmentedToggle
              size="md"
              isWide
              accessibilityLabel={label}
              options={GENDERS}
              value={value ?? ''}
              onChange={onChange}
              isDisabled={isReadOnly}
              testID="patient-gender"
            />
          )}
        </FormField>
      </Pair>
      <Pair>
        <TextField<PatientFormValues>
          name="org_local_id"
          label="رقم الملف"
          putInOrder={(text) => withLocalDigits(text, numberFormatter)}
          helperText={<OthersWithNumber name="org_local_id" kind="file" />}
          {...optional}
          testID="patient-file-number"
        />
        <TextField<PatientFormValues> name="address" label="العنوان" {...optional} testID="patient-address" />
      </Pair>
      <PatientLabelsField organizationId={organizationId} readOnly={readOnly} />
      <TextAreaField<PatientFormValues>
        name="note"
        label="ملاحظات"
        placeholder="ما يجب أن يعرفه الطبيب قبل الجلسة"
        {...optional}
        testID="patient-note"
      />
    </View>
  );
}
