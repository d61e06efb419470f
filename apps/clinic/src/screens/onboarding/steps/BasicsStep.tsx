/*
 * Collects photo, names, form of address and gender into the onboarding form, which holds all the
 * values; the parts keep no state of their own. Title and gender depend on each other and can be
 * changed from two places: the honorific beside the first name, and the gender tiles. Each of them
 * therefore writes both fields in one go, and both read them back from the form's store, so a
 * choice made in one shows in the other.
 */
import { TEXT_LIMITS } from '@quorvelane/domain/textLimits';
import { useStore } from '@tanstack/react-form';
import Check from 'lucide-react-native/icons/check';
import MailCheck from 'lucide-react-native/icons/mail-check';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { Field } from '#/components/Field';
import { touchedError } from '#/components/forms/appForm/FieldShell';
import { NoticeBox } from '#/components/NoticeBox';
import { ProfilePhotoPicker } from '#/components/photos/ProfilePhotoPicker';
import { radioKeys, radioTabIndex } from '#/components/radioKeys';
import { Text } from '#/components/Text';
import { HonorificNameInput } from '#/records/team/HonorificNameInput';
import {
  ALL_HONORIFICS,
  DOCTOR_FIRST_HONORIFICS,
  HONORIFICS,
  type HonorificKey,
  honorificFrom,
  titleForGender,
} from '#/records/team/honorifics';
import { mergeClasses } from '#/utils/mergeClasses';
import { type OnboardingForm, readerGenderOf } from '../form/onboardingForm';
import { StepHeading } from './StepHeading';

/**
 * An empty or null clinic name hides the notice about the invitation; the fields are the same
 * either way.
 */
type Props = {
  form: OnboardingForm;
  /** The clinic from whose invitation the name was filled in. */
  prefilledFromClinic?: string | null;
  /**
   * Changes only which list of honorifics is offered beside the first name.
   */
  isDoctor?: boolean;
};

/** The user's name, form of address, gender and photo, as colleagues will see them. */
export const BasicsStep = ({ form, prefilledFromClinic = null, isDoctor = false }: Props) => (
  <View className="gap-4" testID="onboarding-basics">
    <StepHeading title="لنبدأ ببعض المعلومات الأساسية" />
    {prefilledFromClinic ? (
      <NoticeBox tone="success" icon={MailCheck} testID="onboarding-prefilled">
        {`من دعوة «${prefilledFromClinic}»`}
      </NoticeBox>
    ) : null}
    <View>
      <form.AppField name="image">
        {(field) => (
          <ProfilePhotoPicker value={field.state.value} onChange={field.handleChange} testID="onboarding-photo" />
        )}
      </form.AppField>
      <FirstName form={form} isDoctor={isDoctor} />
      <form.AppField name="lastName">
        {(field) => (
          <field.TextField
            label="اسم العائلة"
            placeholder="اسم العائلة"
            maxLength={TEXT_LIMITS.personName}
            autoComplete="family-name"
            testID="onboarding-last-name"
          />
        )}
      </form.AppField>
      <GenderTiles form={form} />
      <Text className="text-typography-500 text-xs">يمكنك تعديل هذه المعلومات لاحقًا من إعدادات حسابك.</Text>
    </View>
  </View>
);

function FirstName({ form, isDoctor }: { form: OnboardingForm; isDoctor: boolean }) {
  // `useStore` subscribes to the selected value alone, so typing a name doesn't change what is
  // selected here.
  const title = useStore(form.store, ({ values }) => values.title);
  // Derived from all the values by `readerGenderOf`, unlike the tiles, which compare with the raw
  // `gender` field.
  const gender = useStore(form.store, ({ values }) => readerGenderOf(values));
  // One honorific stands for a title together with a gender. Writing only the title would leave
  // the earlier gender in place, and `honorificFrom` could then find a different honorific from
  // the one just chosen.
  const choose = (key: HonorificKey) => {
    form.setFieldValue('title', HONORIFICS[key].title);
    form.setFieldValue('gender', HONORIFICS[key].gender);
  };
  return (
    <form.AppField name="firstName">
      {(field) => (
        <HonorificNameInput
          label="الاسم الأول"
          placeholder="الاسم الأول"
          name={field.state.value}
          onChangeName={field.handleChange}
          onBlurName={field.handleBlur}
          honorific={honorificFrom(title, gender)}
          onChangeHonorific={choose}
          choices={isDoctor ? DOCTOR_FIRST_HONORIFICS : ALL_HONORIFICS}
          maxLength={TEXT_LIMITS.personName}
          error={touchedError(field.state.meta)}
          readerGender={gender}
          testID="onboarding-first-name"
        />
      )}
    </form.AppField>
  );
}

/**
 * `as const` keeps the values as literals, from which `press` takes its parameter type. They are
 * written to the form as they stand.
 */
const GENDERS = [
  { value: 'male', label: 'ذكر' },
  { value: 'female', label: 'أنثى' },
] as const;

/**
 * The gender is optional: pressing the chosen one again clears it. Beside "dr" it stays, since it alone tells
 * "الدكتورة" from "الدكتور".
 */
function GenderTiles({ form }: { form: OnboardingForm }) {
  // An empty string means that no gender is chosen.
  const gender = useStore(form.store, ({ values }) => values.gender);
  const title = useStore(form.store, ({ values }) => values.title);
  const press = (pressed: (typeof GENDERS)[number]['value']) => {
    // With "male" chosen and no title, pressing "male" gives an empty string; with the title "dr"
    // it stays "male". Pressing "female" gives "female" in both cases.
    const chosen = pressed === gender && title !== 'dr' ? '' : pressed;
    form.setFieldValue('gender', chosen);
    // The title has to follow the gender, or the two could contradict each other. It is worked out
    // from `chosen`, because `gender` still holds the value from the last render.
    form.setFieldValue('title', titleForGender(title, chosen));
  };
  return (
    <Field label="الجنس" isOptional isValidatable={false} className="mb-4">
      {(labelId) => (
        <View role="radiogroup" aria-labelledby={labelId} className="flex-row gap-3" {...radioKeys()}>
          {GENDERS.map(({ value, label }, index) => {
            // While the gender is empty, neither tile is chosen. `radioTabIndex` is therefore also
            // told which tile is first and whether there is a choice at all, so that the group can
            // still be reached with Tab.
            const isChosen = value === gender;
            return (
              <Button
                key={value}
                variant="outline"
                role="radio"
                aria-checked={isChosen}
                aria-label={label}
                tabIndex={radioTabIndex(isChosen, index === 0, gender !== '')}
                testID={`onboarding-gender-${value}`}
                onPress={() => press(value)}
                className={mergeClasses('flex-1', isChosen && 'border-primary-600 bg-primary-50')}
              >
                {isChosen && <ButtonIcon as={Check} className="text-primary-700" />}
                <ButtonText className={isChosen ? 'font-semibold' : 'font-normal'}>{label}</ButtonText>
              </Button>
            );
          })}
        </View>
      )}
    </Field>
  );
}
