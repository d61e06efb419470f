/*
 * Supplies the building blocks of the auth forms: a form shell with its error and submit button,
 * and fields that submit on Enter. The button and both fields take their submit behaviour from
 * `useSubmitProps`, and the contact field reads the form through `useForm`, so the fields belong
 * inside `AuthForm`. Validation and submitting come from the options the caller hands to
 * `AuthForm`.
 */
import { type ReactNode, useEffect } from 'react';
import { useForm } from 'react-final-form';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { EnhancedForm, type FormOptions } from '#/components/forms/fieldKit/EnhancedForm';
import { FormError } from '#/components/forms/fieldKit/FormLayer';
import {
  PasswordField,
  type PasswordFieldProps,
  TextField,
  type TextFieldProps,
} from '#/components/forms/fieldKit/textFields';
import { useSubmitProps } from '#/components/forms/fieldKit/useSubmitProps';
import { tryPhoneNumberHintAutofill } from '#/library/phoneInference/tryPhoneNumberHintAutofill';

type FormProps = FormOptions & {
  submitLabel: string;
  submitTestID: string;
  children: ReactNode;
  /** Other ways to sign in, below the button. */
  alternatives?: ReactNode;
};

/**
 * `keepDirtyOnReinitialize` keeps what the user has edited when new initial values arrive.
 */
export const AuthForm = ({ submitLabel, submitTestID, children, alternatives, ...form }: FormProps) => (
  <EnhancedForm keepDirtyOnReinitialize {...form}>
    <View>
      {children}
      <FormError />
      <SubmitButton label={submitLabel} testID={submitTestID} />
      {alternatives}
    </View>
  </EnhancedForm>
);

/**
 * A component of its own, so that `useSubmitProps` runs beneath `EnhancedForm` and not in
 * `AuthForm`, which renders that form.
 */
const SubmitButton = ({ label, testID }: { label: string; testID: string }) => (
  <Button className="mt-2 w-full" size="lg" testID={testID} {...useSubmitProps()}>
    <ButtonText>{label}</ButtonText>
  </Button>
);

/** A text field in which Enter submits the form. */
export const AuthTextField = <Values,>(props: TextFieldProps<Values>) => (
  <TextField<Values> returnKeyType="done" autoCapitalize="none" onSubmitEditing={useSubmitProps().onPress} {...props} />
);

/**
 * The caller's props are spread last, so they can replace the key label or the submit handler.
 */
export const AuthPasswordField = <Values,>(props: PasswordFieldProps<Values>) => (
  <PasswordField<Values> returnKeyType="done" onSubmitEditing={useSubmitProps().onPress} {...props} />
);

type ContactValues = { email_or_phone?: string };

/** An e-mail address or phone number. A phone that knows its own number offers it as soon as the field shows. */
export function ContactField({ validate }: { validate?: TextFieldProps<ContactValues>['validate'] }) {
  const name = 'email_or_phone';
  const form = useForm();
  // The hint arrives later, so the field is read again at that moment: a number typed meanwhile is
  // kept, and only an empty field is filled.
  useEffect(() => {
    void tryPhoneNumberHintAutofill().then((hint) => {
      if (hint && !form.getFieldState(name)?.value) form.change(name, hint.phoneNumber);
    });
  }, [form]);
  return (
    <AuthTextField<ContactValues>
      name={name}
      label="البريد الإلكتروني أو رقم الهاتف"
      autoFocus
      autoComplete="username"
      isLeftToRight
      validate={validate}
      testID="email-or-phone-input"
    />
  );
}
