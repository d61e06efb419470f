/*
 * Provides the profile fields for the first name with its title, and for the gender. Title and
 * gender depend on each other, so each field also updates the other's value: choosing a title sets
 * the gender that belongs to it, and choosing a gender adapts the title. Both go through the
 * shared form state, so the two fields never call each other.
 */
import type { SpokenGender } from '@quorvelane/domain/spokenGender';
import { useForm } from 'react-final-form';
import { FormField } from '#/components/forms/fieldKit/FormField';
import { useFieldErrors } from '#/components/forms/fieldKit/useFieldErrors';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { useKeptField } from '#/components/forms/fieldKit/useKeptField';
import { required } from '#/components/forms/validators';
import { QuickActionPillSegmentedToggle } from '#/components/pills/QuickActionPillSegmentedToggle';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { HonorificNameInput } from '#/records/team/HonorificNameInput';
import {
  ALL_HONORIFICS,
  DOCTOR_FIRST_HONORIFICS,
  HONORIFICS,
  type HonorificTitle,
  honorificFrom,
  titleForGender,
} from '#/records/team/honorifics';
import type { ProfileFormValues } from './submitProfile';

const GENDERS = [
  { value: 'male', label: 'ذكر' },
  { value: 'female', label: 'أنثى' },
] as const;

/**
 * Passes values through unchanged in both directions, so an empty name stays an empty string and a
 * missing title stays null.
 */
const asItIs = { parse: (value: unknown) => value, format: (value: unknown) => value, allowNull: true };

/** The first name, with a title before it. */
export function HonorificNameField() {
  const { allOrganizations } = useNullableOrganization();
  // A doctor's role in one organization is enough to choose the list that puts the doctor titles
  // first.
  const isDoctor = allOrganizations.some(({ roles }) => roles.includes('doctor'));
  const { input: name } = useKeptField<ProfileFormValues, string>('firstName', { ...asItIs, validate: required });
  const { input: title } = useKeptField<ProfileFormValues, HonorificTitle | null>('title', asItIs);
  // Null until a gender is chosen. It serves both to find the selected title and as the gender of
  // the reader.
  const gender = useFormValue<SpokenGender>('gender') ?? null;
  const form = useForm();
  return (
    <HonorificNameInput
      label="الاسم الأول"
      placeholder="الاسم الأول"
      name={name.value ?? ''}
      onChangeName={name.onChange}
      onBlurName={() => name.onBlur()}
      honorific={honorificFrom(title.value, gender)}
      onChangeHonorific={(key) => {
        // The selected honorific is derived from title and gender together, so both have to
        // change. With only the title set, a choice made for the other gender would show up in its
        // former form.
        title.onChange(HONORIFICS[key].title);
        form.change('gender', HONORIFICS[key].gender);
      }}
      choices={isDoctor ? DOCTOR_FIRST_HONORIFICS : ALL_HONORIFICS}
      readerGender={gender}
      error={useFieldErrors().firstName}
      testID="profile-first-name"
    />
  );
}

/**
 * The counterpart of `HonorificNameField`: here the gender leads and the title follows.
 */
export function GenderField() {
  // The title from the current render, before the change. The handler converts it for the newly
  // chosen gender, which it passes on directly because the form value read at render time would be
  // the old one.
  const title = useFormValue<HonorificTitle>('title') ?? null;
  const form = useForm();
  return (
    <FormField<ProfileFormValues, SpokenGender> name="gender" label="الجنس" isValidatable={false}>
      {({ value, onChange, isReadOnly, label }) => (
        <QuickActionPillSegmentedToggle
          size="md"
          isWide
          accessibilityLabel={label}
          options={GENDERS}
          value={value ?? ''}
          onChange={(gender) => {
            // The toggle reports a plain string; the cast holds because `GENDERS` offers only the
            // two values.
            onChange(gender as SpokenGender);
            form.change('title', titleForGender(title, gender as SpokenGender));
          }}
          isDisabled={isReadOnly}
          testID="profile-gender"
        />
      )}
    </FormField>
  );
}
