/*
 * Shows the form for the user's profile and asks before unsaved changes are abandoned.
 * `ProfileForm` gets its values and its submit handler from `useLocalProfileForm`, and the fields
 * in `Content` attach to that form by name. The picture has three outcomes: a new one, null to
 * remove the stored one, and undefined for no change. The boundary around the form handles its
 * loading and its errors, while the page's title stays visible.
 */
import { useForm, useFormState } from 'react-final-form';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { ThemedSuspenseAndErrorBoundary } from '#/components/boundaries/ThemedSuspenseAndErrorBoundary';
import { EnhancedForm } from '#/components/forms/fieldKit/EnhancedForm';
import { FormError } from '#/components/forms/fieldKit/FormLayer';
import { hasEntries } from '#/components/forms/fieldKit/fillIn';
import { TextField } from '#/components/forms/fieldKit/textFields';
import { useKeptField } from '#/components/forms/fieldKit/useKeptField';
import { useSubmitProps } from '#/components/forms/fieldKit/useSubmitProps';
import { useAskBeforeLeaving } from '#/components/forms/useAskBeforeLeaving';
import { required } from '#/components/forms/validators';
import { ProfilePhotoPicker } from '#/components/photos/ProfilePhotoPicker';
import { SettingsPage } from '#/components/SettingsPage';
import { KeyboardAwareFormScrollView } from '#/components/scrolling/KeyboardAwareFormScrollView';
import type { Picture } from '#/device/images';
import { isSameContent } from '#/utils/isSameContent';
import { DeleteAccountRow } from './DeleteAccountRow';
import { GenderField, HonorificNameField } from './personFields';
import type { ProfileFormValues } from './submitProfile';
import { useLocalProfileForm } from './useLocalProfileForm';

/** The user's name, picture, title and gender, which also decides how the application addresses them. */
export const ProfilePage = () => (
  <SettingsPage title="الملف الشخصي" useScrollView={false}>
    <ThemedSuspenseAndErrorBoundary>
      <ProfileForm />
    </ThemedSuspenseAndErrorBoundary>
  </SettingsPage>
);

/**
 * `keepDirtyOnReinitialize` keeps what the user has edited when the profile is read anew and the
 * initial values change; untouched fields take the new values.
 */
const ProfileForm = () => (
  <EnhancedForm {...useLocalProfileForm()} keepDirtyOnReinitialize>
    <Content />
  </EnhancedForm>
);

/**
 * Separate from `ProfileForm` because `useForm` and the other form hooks need the form's context,
 * which exists only below `EnhancedForm`.
 */
function Content() {
  const form = useForm();
  // Subscribes to just these parts of the form. They also make the component render again when
  // they change, which `form.getState()` below needs to give a current answer.
  const state = useFormState({
    subscription: {
      dirtyFields: true,
      dirtySinceLastSubmit: true,
      submitSucceeded: true,
      submitting: true,
      values: true,
    },
  });
  // What was saved differs from the profile until that has been read anew.
  const isSaved = Boolean(state.submitSucceeded) && !state.dirtySinceLastSubmit;
  // Asks about entries that have not been saved. After a successful save it stops asking, even
  // while the form still differs from its initial values; one further edit sets
  // `dirtySinceLastSubmit`, and it asks again.
  useAskBeforeLeaving({ isDirty: hasEntries(form) && !isSaved, isSubmitting: Boolean(state.submitting) });
  // Compares pictures by content, so an equal picture in a new object doesn't count as a change.
  const { input } = useKeptField<ProfileFormValues, Picture | null>('image', {
    allowNull: true,
    isEqual: isSameContent,
  });
  /** Only who has a picture, or is just saving one, removes it. Others give up one that they have picked. */
  const isRemovable = Boolean(form.getState().initialValues?.image || state.submitting || state.submitSucceeded);
  // When the picker reports no picture, the field gets null if there is one to remove, and
  // undefined otherwise. Someone without a picture who picks one and discards it is thus back at
  // no change, instead of asking for a removal.
  return (
    <KeyboardAwareFormScrollView
      className="flex-1"
      contentContainerClassName="w-full max-w-[480px] self-center px-4 pt-2 pb-10"
    >
      <ProfilePhotoPicker
        value={input.value || null}
        onChange={(picture) => input.onChange(picture ?? (isRemovable ? null : undefined))}
      />
      <HonorificNameField />
      <TextField<ProfileFormValues>
        name="lastName"
        label="اسم العائلة"
        placeholder="اسم العائلة"
        validate={required}
        autoComplete="off"
        testID="profile-last-name"
      />
      <GenderField />
      <View className="gap-6 pt-6">
        <FormError />
        <Button testID="profile-save" {...useSubmitProps()}>
          <ButtonText>حفظ التغييرات</ButtonText>
        </Button>
        <DeleteAccountRow />
      </View>
    </KeyboardAwareFormScrollView>
  );
}
