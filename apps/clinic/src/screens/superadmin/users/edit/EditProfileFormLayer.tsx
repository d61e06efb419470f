/*
 * Shows a layer with the user's present name and onboarding state, and saves all three values
 * together. The caller supplies the starting values, since nothing is loaded here. A submit that
 * passes the schema goes through save to the mutation, and an error comes back to the footer.
 */
import { updateProfileFormSchema } from '@quorvelane/superadmin-db/accountForms';
import { View } from 'react-native';
import { FormFooter } from '#/components/forms/appForm/FormFooter';
import { TanStackFormLayer } from '#/components/forms/appForm/TanStackFormLayer';
import { useAppForm } from '#/components/forms/appForm/useAppForm';
import { useUpdateUserProfile } from '../userData';
import type { UserLayerProps } from './UserLayerProps';
import { useSaveAccount } from './useSaveAccount';

/**
 * The starting values are required, so a caller must know the user's profile before it renders
 * this layer.
 */
type Props = UserLayerProps & {
  initialFirstName: string;
  initialLastName: string;
  initialOnboardingCompleted: boolean;
};

/** Edits a user's name, and whether they have completed the first steps. */
export function EditProfileFormLayer({
  userId,
  isOpen,
  onClose,
  initialFirstName,
  initialLastName,
  initialOnboardingCompleted,
}: Props) {
  const { mutateAsync } = useUpdateUserProfile();
  // No stepUp is passed: a change of name asks for the permission to update users, without the
  // identity texts that the sign-in details have.
  const { error, save } = useSaveAccount({
    permission: { on: 'users', action: 'update' },
    failure: 'تعذّر حفظ الملف الشخصي.',
    logLine: 'Failed to update profile',
    onClose,
  });
  // The prop initialOnboardingCompleted feeds the field completeOnboarding. For a user who has
  // finished, the box starts ticked, so an edit of the name alone submits the state as it was.
  const form = useAppForm({
    defaultValues: {
      firstName: initialFirstName,
      lastName: initialLastName,
      completeOnboarding: initialOnboardingCompleted,
    },
    validators: { onSubmit: updateProfileFormSchema },
    // The schema runs twice: as the validator it stops an invalid submit, and here its output,
    // rather than the raw input, is what gets sent.
    onSubmit: ({ value }) => save(() => mutateAsync({ userId, ...updateProfileFormSchema.parse(value) })),
  });
  return (
    <TanStackFormLayer
      form={form}
      isOpen={isOpen}
      onClose={onClose}
      title="تعديل الاسم"
      testID="edit-profile"
      footer={<FormFooter error={error} />}
    >
      <View className="gap-1">
        <form.AppField name="firstName">
          {(field) => <field.TextField label="الاسم الأول" autoFocus testID="first-name-input" />}
        </form.AppField>
        <form.AppField name="lastName">
          {(field) => <field.TextField label="الكنية" testID="last-name-input" />}
        </form.AppField>
        <form.AppField name="completeOnboarding">
          {(field) => (
            <field.CheckboxField
              label="اعتبار الإعداد الأوّلي مكتملًا"
              helperText="يتخطّى المستخدم خطوات الإعداد عند أول دخول."
              testID="complete-onboarding"
            />
          )}
        </form.AppField>
      </View>
    </TanStackFormLayer>
  );
}
