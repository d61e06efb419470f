import type { Permission } from '@quorvelane/domain/permissions';
import { useStore } from '@tanstack/react-form';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { StepUpButtonIcon } from '#/components/permissions/StepUpIcons';
import { Text } from '#/components/Text';
import { CancelButton, FormButtons } from '../FormButtons';
import { useFormContext } from './contexts';

/** The error with which saving has failed. */
export const FooterError = ({ error }: { error?: string }) =>
  error ? (
    <Text role="alert" className="mb-2 w-full text-error-600 text-sm">
      {error}
    </Text>
  ) : null;

export const useSubmitState = () => {
  const form = useFormContext();
  const isSubmitting = useStore(form.store, (state) => state.isSubmitting);
  // Before the first attempt the button stays enabled: pressing it shows what is missing.
  const isStuck = useStore(form.store, (state) => state.submissionAttempts > 0 && !state.canSubmit);
  return { isSubmitting, isStuck, submit: () => void form.handleSubmit() };
};

type SubmitProps = {
  label?: string;
  testID?: string;
  isDisabled?: boolean;
  /** The operator's right that it needs. A shield is shown where a second factor is asked for first. */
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
      {/* While loading, the button turns each of its icons into a spinner: one is enough. */}
      {stepUp && !isSubmitting && <StepUpButtonIcon permission={stepUp} iconComponent={ButtonIcon} />}
    </Button>
  );
}

type Props = {
  /** By default the layer is left. */
  onCancel?: () => void;
  cancelLabel?: string;
  cancelTestID?: string;
  submitLabel?: string;
  submitTestID?: string;
  isDisabled?: boolean;
  stepUp?: Permission;
  error?: string;
};

/** The footer of a form with one page. */
export const FormFooter = ({
  onCancel,
  cancelLabel,
  cancelTestID,
  submitLabel,
  submitTestID,
  isDisabled,
  stepUp,
  error,
}: Props) => (
  <View className="w-full">
    <FooterError error={error} />
    <FormButtons
      className="pt-2"
      save={<SubmitButton label={submitLabel} testID={submitTestID} isDisabled={isDisabled} stepUp={stepUp} />}
      beside={
        <CancelButton
          label={cancelLabel}
          isDisabled={useSubmitState().isSubmitting}
          onPress={onCancel}
          testID={cancelTestID}
        />
      }
    />
  </View>
);
