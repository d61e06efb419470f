import { useIsFocused, useRouter } from 'expo-router';
import ChevronRight from 'lucide-react-native/icons/chevron-right';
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
import { IconButton } from '#/components/IconButton';
import { PhoneNumber } from '#/components/phone/PhoneNumber';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { useDocumentTitle } from '#/device/documentTitle';
import { tryPhoneNumberHintAutofill } from '#/library/phoneInference/tryPhoneNumberHintAutofill';

type PageProps = {
  title: string;
  text?: string;
  /** The address or number that a code went to. */
  contact?: string;
  onBack?: () => void;
  children?: ReactNode;
};

/** One step of getting in: what it is, what to do, and the way back, which stays where it is from step to step. */
export function AuthPage({ title, text, contact, onBack, children }: PageProps) {
  const router = useRouter();
  useDocumentTitle(useIsFocused() ? title : null);
  return (
    <View className="mb-auto w-full max-w-[440px] md:pt-24">
      <IconButton
        icon={ChevronRight}
        label="رجوع"
        className="-ms-3 mb-2 self-start"
        onPress={onBack ?? (() => (router.canGoBack() ? router.back() : router.replace('/auth')))}
      />
      <Text role="heading" aria-level={1} className="font-semibold text-2xl">
        {title}
      </Text>
      {text && <Text className="mt-1 text-typography-600">{text}</Text>}
      {contact && <ContactText className="mt-1 font-medium" value={contact} />}
      <View className="mt-6">{children}</View>
    </View>
  );
}

const ContactText = ({ value, className }: { value: string; className: string }) =>
  value.includes('@') ? (
    <SensitiveText className={className}>{value}</SensitiveText>
  ) : (
    <PhoneNumber className={className} value={value} />
  );

type FormProps = FormOptions & {
  submitLabel: string;
  submitTestID: string;
  children: ReactNode;
  /** Other ways, below the button. */
  alternatives?: ReactNode;
};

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

const SubmitButton = ({ label, testID }: { label: string; testID: string }) => (
  <Button className="mt-2 w-full" size="lg" testID={testID} {...useSubmitProps()}>
    <ButtonText>{label}</ButtonText>
  </Button>
);

/** Enter sends these short forms from any of their fields. */
export const AuthTextField = <Values,>(props: TextFieldProps<Values>) => (
  <TextField<Values> returnKeyType="done" autoCapitalize="none" onSubmitEditing={useSubmitProps().onPress} {...props} />
);

export const AuthPasswordField = <Values,>(props: PasswordFieldProps<Values>) => (
  <PasswordField<Values> returnKeyType="done" onSubmitEditing={useSubmitProps().onPress} {...props} />
);

type ContactValues = { email_or_phone?: string };

/** Who it is. A phone that knows its own number offers it as soon as the field shows. */
export function ContactField({ validate }: { validate?: TextFieldProps<ContactValues>['validate'] }) {
  const name = 'email_or_phone';
  const form = useForm();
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
