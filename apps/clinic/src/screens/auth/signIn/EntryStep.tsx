import { View } from 'react-native';
import { AuthPage } from '#/components/entry/AuthPage';
import type { FormOptions } from '#/components/forms/fieldKit/EnhancedForm';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { LinkWithNativeFeedbackPressable } from '#/components/links/LinkWithNativeFeedbackPressable';
import { Text } from '#/components/Text';
import { AuthForm, AuthPasswordField, ContactField } from '../authParts';
import { checkContact } from '../contacts';
import { TurnstileField } from '../TurnstileField';
import { PasskeySignInButton } from './PasskeySignInButton';
import { QrSignInSection } from './QrSignInSection';

/** An empty field is no error yet: a passkey or another device signs in without it. */
const checkTyped: typeof checkContact = (text) => (text ? checkContact(text) : undefined);

/** Asks for an e-mail address or phone number. A password signs the user in at once; without one, a code is sent. */
export const EntryStep = ({ onSubmit }: Pick<FormOptions, 'onSubmit'>) => (
  <AuthPage title="تسجيل الدخول">
    <AuthForm
      onSubmit={onSubmit}
      submitLabel="تسجيل الدخول"
      submitTestID="sign-in-button"
      alternatives={
        <>
          <PasskeySignInButton />
          <QrSignInSection />
        </>
      }
    >
      <ContactField validate={checkTyped} />
      <PasswordOfEmail />
      <TurnstileField name="captchaToken" />
    </AuthForm>
    <View className="mt-4 items-center">
      <LinkWithNativeFeedbackPressable href="/auth/forgot-password" push className="h-11 justify-center px-3">
        <Text className="text-sm text-typography-600">نسيت كلمة المرور؟</Text>
      </LinkWithNativeFeedbackPressable>
      <LinkWithNativeFeedbackPressable href="/auth/sign-up" push className="h-11 justify-center px-3">
        <Text className="font-medium text-primary-700 text-sm">إنشاء حساب</Text>
      </LinkWithNativeFeedbackPressable>
    </View>
  </AuthPage>
);

/** Phone numbers have no passwords: their owners always get a code. */
function PasswordOfEmail() {
  const contact = useFormValue<string>('email_or_phone') ?? '';
  if (/^[\s\d+()٠-٩۰-۹-]+$/.test(contact)) {
    return <Text className="mb-2 text-sm text-typography-600">سنرسل رمز الدخول إلى هذا الرقم.</Text>;
  }
  return (
    <AuthPasswordField<{ password?: string }>
      name="password"
      label="كلمة المرور"
      helperText="يصلك رمز الدخول على بريدك إن بقيت فارغة."
      autoComplete="current-password"
      testID="password-input"
    />
  );
}
