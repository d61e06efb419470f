import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { Text } from '#/components/Text';
import { CancelButton, FormButtons } from '../FormButtons';
import { EnhancedForm, type FormOptions } from './EnhancedForm';
import { FormError } from './FormLayer';
import { useIsSubmitting } from './useIsSubmitting';
import { useSubmitProps } from './useSubmitProps';

export const UNEXPECTED = 'حدث خطأ غير متوقع';

type FormBodyProps = {
  intro?: string;
  /** The phone number or e-mail address with which the intro ends. */
  contact?: ReactNode;
  submitLabel: string;
  submitTestID: string;
  /** Leads to another step, in place of the button that leaves the dialog; null where nothing stands beside saving. */
  back?: { label: string; onPress: () => void } | null;
  /** Further buttons, drawn above the others. */
  otherWays?: ReactNode;
  /** The error of something other than the submission, such as sending a code again. */
  error?: string | null;
  children: ReactNode;
};

/** The content of a form in a dialog: an intro, the fields and the buttons. */
export const FormBody = ({
  intro,
  contact,
  submitLabel,
  submitTestID,
  back,
  otherWays,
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
    {/* Reversed, since Tab leads from the last field to saving first. */}
    <View className="flex-col-reverse">
      <FormButtons
        className="mt-4"
        save={<Submit label={submitLabel} testID={submitTestID} />}
        beside={back !== null && <Cancel {...back} />}
      />
      {otherWays}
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
  otherWays,
  error,
  children,
  ...form
}: FormStepProps) => (
  <EnhancedForm failure={UNEXPECTED} {...form}>
    <FormBody {...{ intro, contact, submitLabel, submitTestID, back, otherWays, error }}>{children}</FormBody>
  </EnhancedForm>
);

const Cancel = (props: { label?: string; onPress?: () => void }) => (
  <CancelButton isDisabled={useIsSubmitting()} {...props} />
);

const Submit = ({ label, testID }: { label: string; testID: string }) => (
  <Button testID={testID} {...useSubmitProps()}>
    <ButtonText>{label}</ButtonText>
  </Button>
);
