import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { Text } from '#/components/Text';
import { EnhancedForm, type FormOptions } from './EnhancedForm';
import { FormError } from './FormLayer';
import { useSubmitProps } from './useSubmitProps';

export const UNEXPECTED = 'حدث خطأ غير متوقع';

type FormBodyProps = {
  intro?: string;
  /** Ends the intro: the number or address that it is about. */
  contact?: ReactNode;
  submitLabel: string;
  submitTestID: string;
  cancelLabel?: string;
  onCancel?: () => void;
  /** Of something beside the submission, as of sending a code again. */
  error?: string | null;
  children: ReactNode;
};

/** The fields of a form in a dialog, between what they are for and its buttons. */
export const FormBody = ({
  intro,
  contact,
  submitLabel,
  submitTestID,
  cancelLabel = 'إلغاء',
  onCancel,
  error,
  children,
}: FormBodyProps) => (
  <View>
    {intro && (
      <Text className="mb-4 text-sm text-typography-600">
        {intro} {contact}
      </Text>
    )}
    {children}
    <FormError error={error} />
    <View className="mt-4 flex-row justify-end gap-2">
      {onCancel && (
        <Button variant="outline" action="secondary" onPress={onCancel}>
          <ButtonText>{cancelLabel}</ButtonText>
        </Button>
      )}
      <Submit label={submitLabel} testID={submitTestID} />
    </View>
  </View>
);

type FormStepProps = Omit<FormOptions, 'children'> & FormBodyProps;

/** The same as a form of its own: one step of a dialog. */
export const FormStep = ({
  intro,
  contact,
  submitLabel,
  submitTestID,
  cancelLabel,
  onCancel,
  error,
  children,
  ...form
}: FormStepProps) => (
  <EnhancedForm failure={UNEXPECTED} {...form}>
    <FormBody {...{ intro, contact, submitLabel, submitTestID, cancelLabel, onCancel, error }}>{children}</FormBody>
  </EnhancedForm>
);

const Submit = ({ label, testID }: { label: string; testID: string }) => (
  <Button testID={testID} {...useSubmitProps()}>
    <ButtonText>{label}</ButtonText>
  </Button>
);
