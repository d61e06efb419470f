/*
 * Renders the second page of signing in, where one form takes either the code that was sent or a
 * password. The parent owns the choice through usePassword and learns of a wish to switch through
 * onUsePassword; this step keeps no state of its own. The submitted fields differ accordingly:
 * magicLinkCode alone, or password together with captchaToken, so onSubmit must cope with both.
 */
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { AuthPage } from '#/components/entry/AuthPage';
import { CodeField } from '#/components/forms/fieldKit/CodeField';
import type { FormOptions } from '#/components/forms/fieldKit/EnhancedForm';
import { required } from '#/components/forms/validators';
import { LinkWithNativeFeedbackPressable } from '#/components/links/LinkWithNativeFeedbackPressable';
import { Text } from '#/components/Text';
import { CODES_RUN_SHORT } from '#/library/session/getAuthErrorMessage';
import { AuthForm, AuthPasswordField } from '../authParts';
import { type Contact, contactText } from '../contacts';
import { TurnstileField } from '../TurnstileField';

/**
 * The password link appears only for a contact with an e-mail address, so onUsePassword isn't
 * called from here for a phone number.
 */
type Props = Pick<FormOptions, 'onSubmit'> & {
  contact: Contact;
  isCodeDoubtful: boolean;
  usePassword?: boolean;
  onUsePassword: () => void;
  onBack: () => void;
};

/**
 * The order matters: a password needs no code, so doubts about the code's arrival are mentioned
 * only while a code is being asked for. With both usePassword and isCodeDoubtful set, the password
 * text wins.
 */
const instructionFor = (contact: Contact, isCodeDoubtful: boolean, usePassword?: boolean) => {
  if (usePassword) return 'أدخل كلمة المرور الخاصة بك';
  if (isCodeDoubtful) return CODES_RUN_SHORT;
  // The contact's kind is told by which key it has, not by its value.
  return 'email' in contact ? 'أدخل الرمز المرسل إلى بريدك الإلكتروني' : 'أدخل الرمز المرسل إلى هاتفك عبر واتساب';
};

/** Asks for the code that was sent, or for the password if the user prefers that. */
export const EnterCodeStep = ({ contact, isCodeDoubtful, usePassword, onSubmit, onUsePassword, onBack }: Props) => (
  <AuthPage
    title="تسجيل الدخول"
    text={instructionFor(contact, isCodeDoubtful, usePassword)}
    contact={contactText(contact)}
    onBack={onBack}
  >
    <AuthForm onSubmit={onSubmit} submitLabel="تسجيل الدخول" submitTestID="submit-code-button">
      {usePassword ? (
        <>
          <AuthPasswordField<{ password?: string }>
            name="password"
            label="كلمة المرور"
            validate={required}
            autoFocus
            autoComplete="current-password"
            testID="password-input"
          />
          <TurnstileField name="captchaToken" />
        </>
      ) : (
        <CodeField<{ magicLinkCode?: string }> name="magicLinkCode" testID="magic-link-code-input" />
      )}
    </AuthForm>
    <View className="mt-4 items-center gap-2">
      {'email' in contact && !usePassword && (
        <Button variant="link" onPress={onUsePassword}>
          <ButtonText>استخدم كلمة المرور بدلًا من ذلك</ButtonText>
        </Button>
      )}
      <LinkWithNativeFeedbackPressable href="/auth/forgot-password" push className="h-11 justify-center px-3">
        <Text className="text-sm text-typography-600">نسيت كلمة المرور؟</Text>
      </LinkWithNativeFeedbackPressable>
    </View>
  </AuthPage>
);
