import type { Permission } from '@quorvelane/domain/permissions';
import { useStore } from '@tanstack/react-form';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { StepUpButtonIcon } from '#/components/permissions/StepUpIcons';
import { Text } from '#/components/Text';
import { useFormContext } from './contexts';

/** Why the server, or whoever saves, has refused. */
export const FooterError = ({ error }: { error?: string }) =>
  error ? (
    <Text role="alert" className="mb-2 w-full text-error-600 text-sm">
      {error}
    </Text>
  ) : null;

export const useSubmitState = () => {
  const form = useFormContext();
  const isSubmitting = useStore(form.store, (state) => state.isSubmitting);
  // Before the first try a press is welcome: it shows what is missing.
  const isStuck = useStore(form.store, (state) => state.submissionAttempts > 0 && !state.canSubmit);
  return { isSubmitting, isStuck, submit: () => void form.handleSubmit() };
};

type SubmitProps = {
  label?: string;
  testID?: string;
  isDisabled?: boolean;
  /** The operator's right that it takes: a shield says so where it asks for a second factor first. */
  stepUp?: Permission;
  onPress?: () => void;
};

export function SubmitButton({
  label = 'حفظ',
  testID = 'form-submit',
  isDisabled = false,
  stepUp,
  onPress,
}: SubmitProps) {
  const { isSubmitting, isStuck, submit } = useSubmitState();
  return (
    <Button
      className="min-w-28"
      isLoading={isSubmitting}
      isDisabled={!isSubmitting && (isStuck || isDisabled)}
      onPress={onPress ?? submit}
      testID={testID}
    >
      <ButtonText>{label}</ButtonText>
      {/* The button turns its icons into spinners, and has one already. */}
      {stepUp && !isSubmitting && <StepUpButtonIcon permission={stepUp} iconComponent={ButtonIcon} />}
    </Button>
  );
}

export function CancelButton({
  label = 'إلغاء',
  testID = 'form-cancel',
  onPress,
}: {
  label?: string;
  testID?: string;
  onPress: () => void;
}) {
  const { isSubmitting } = useSubmitState();
  return (
    <Button variant="outline" action="secondary" isDisabled={isSubmitting} onPress={onPress} testID={testID}>
      <ButtonText>{label}</ButtonText>
    </Button>
  );
}

export const FooterRow = ({ children }: { children: ReactNode }) => (
  <View className="w-full shrink-0 flex-row items-center justify-end gap-2 pt-2">{children}</View>
);

type Props = {
  /** Leads back to what was chosen before; the cross of the layer is what leaves. */
  onBack?: () => void;
  submitLabel?: string;
  submitTestID?: string;
  stepUp?: Permission;
  error?: string;
};

/** The end of a form of one page. */
export const FormFooter = ({ onBack, submitLabel, submitTestID, stepUp, error }: Props) => (
  <View className="w-full">
    <FooterError error={error} />
    <FooterRow>
      {onBack && <CancelButton label="رجوع" testID="form-back" onPress={onBack} />}
      <SubmitButton label={submitLabel} testID={submitTestID} stepUp={stepUp} />
    </FooterRow>
  </View>
);
