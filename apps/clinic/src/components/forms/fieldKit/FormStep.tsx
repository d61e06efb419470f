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
  /** The phone number or e-mail address with which the intro ends. */
  contact?: ReactNode;
  submitLabel: string;
  submitTestID: string;
  /** Leads to another step; the dialog itself is left by its close button. */
  back?: { label: string; onPress: () => void };
  /** The error of something other than the submission, such as sending a code again. */
  error?: string | null;
  children: ReactNode;
};

/** The content of a form in a dialog: an intro, the fields and the buttons. */
export const FormBody = ({ intro, contact, submitLabel, submitTestID, back, error, children }: FormBodyProps) => (
  <View>
    {intro && (
      <Text className="mb-4 text-sm text-typography-600">
        {intro} {contact}
      </Text>
    )}
    {children}
    <FormError error={error} />
    <View className="mt-4 flex-row justify-end gap-2">
      {back && (
        <Button variant="outline" action="secondary" onPress={back.onPress}>
          <ButtonText>{back.label}</ButtonText>
        </Button>
      )}
      <Submit label={submitLabel} testID={submitTestID} />
    </View>
  </View>
);

type FormStepProps = Omit<FormOptions, 'children'> & FormBodyProps;

/** A `FormBody` with a form of its own: one step of a dialog. */
export const FormStep = ({
  intro,
  contact,
  submitLabel,
  submitTestID,
  back,
  error,
  children,
  ...form
}: FormStepProps) => (
  <EnhancedForm failure={UNEXPECTED} {...form}>
    <FormBody {...{ intro, contact, submitLabel, submitTestID, back, error }}>{children}</FormBody>
  </EnhancedForm>
);

const Submit = ({ label, testID }: { label: string; testID: string }) => (
  <Button testID={testID} {...useSubmitProps()}>
    <ButtonText>{label}</ButtonText>
  </Button>
);
