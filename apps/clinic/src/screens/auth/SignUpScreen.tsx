/*
 * Creates an account from an e-mail address with a password, or from a phone number, and confirms
 * it with a code. The form's values are validated and sent; what was asked for is then kept in
 * state, and its presence swaps the form for the code page. Once the code is accepted, that kept
 * request fills in whatever consent or password a newly opened account lacks. Submit handlers
 * return errors keyed by field name, or undefined on success.
 */
import { DEFAULT_PASSWORD_MIN_LENGTH } from '@quorvelane/domain/textLimits';
import type { Session, User } from '@supabase/auth-js';
import { useState } from 'react';
import { View } from 'react-native';
import { AuthPage } from '#/components/entry/AuthPage';
import { CodeField, readCode } from '#/components/forms/fieldKit/CodeField';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { required } from '#/components/forms/validators';
import { ExternalLink } from '#/components/links/ExternalLink';
import { Text } from '#/components/Text';
import { useLegalUrls } from '#/library/links/useLegalUrls';
import { useLocale } from '#/library/locale/LocaleProvider';
import { explainAuthError } from '#/library/session/explainAuthError';
import {
  CODES_RUN_SHORT,
  isPasswordFieldError,
  mayHaveSentCode,
  passwordTooShortMessage,
} from '#/library/session/getAuthErrorMessage';
import { readTokenClaims } from '#/library/session/readTokenClaims';
import { supabase$ } from '#/library/session/supabase';
import { useTracking } from '#/library/tracking/useTracking';
import { AuthForm, AuthPasswordField, ContactField } from './authParts';
import { type Contact, checkContact, contactText, toContact } from './contacts';
import { randomPassword } from './randomPassword';
import { refuseLateCode } from './refuseLateCode';
import { captchaOptions, TurnstileField } from './TurnstileField';

type Values = { email_or_phone?: string; password?: string; password_confirmation?: string; captchaToken?: string };
/**
 * The request as it was sent. The password is kept for keepSignUp, and askedAt serves both as the
 * code's age and as the time of consent.
 */
type AskedCode = { contact: Contact; password: string; isCodeDoubtful: boolean; askedAt: number };

export const PASSWORDS_DIFFER = 'ينبغي أن تتطابق كلمة المرور في الحقلين السابقين';

/**
 * Returns only the fields in error. Password rules apply to e-mail sign-ups alone, because a phone
 * sign-up shows no password fields. An empty password gets no length message, as the field's
 * required check covers it.
 */
const check = (
  { email_or_phone = '', password = '', password_confirmation = '' }: Values,
  numberFormatter: Intl.NumberFormat,
) => {
  const contact = checkContact(email_or_phone);
  const isEmail = 'email' in toContact(email_or_phone);
  return {
    ...(contact && { email_or_phone: contact }),
    ...(isEmail &&
      password &&
      password.length < DEFAULT_PASSWORD_MIN_LENGTH && { password: passwordTooShortMessage(numberFormatter) }),
    ...(isEmail && password !== password_confirmation && { password_confirmation: PASSWORDS_DIFFER }),
  };
};

/** Opens an account, by e-mail with a password or by phone alone. The code that is sent confirms it. */
export function SignUpScreen() {
  const { trackEvent } = useTracking();
  const { numberFormatter } = useLocale();
  // Null shows the form; a request shows the code page.
  const [asked, setAsked] = useState<AskedCode | null>(null);

  const validate = (values: Values) => check(values, numberFormatter);

  const signUp = async ({ email_or_phone = '', password = '', captchaToken }: Values) => {
    const entered = toContact(email_or_phone);
    // The contact is spread in as either an email or a phone key. A phone account gets a random
    // password that is neither shown nor kept.
    const { error } = await supabase$.peek().auth.signUp({
      ...entered,
      password: 'email' in entered ? password : randomPassword(),
      // The text below the form says that signing up accepts the terms.
      options: { ...captchaOptions(captchaToken), data: { terms_accepted_at: new Date().toISOString() } },
    });
    // An error that may still have let a code through doesn't stop the sign-up. The user goes on
    // to the code page, where isCodeDoubtful selects a text that doesn't promise a delivery.
    if (error && !mayHaveSentCode(error)) {
      // With a phone number there is no password field to carry the message, so even a password
      // error goes under the contact field.
      const field = 'email' in entered && isPasswordFieldError(error) ? 'password' : 'email_or_phone';
      return { [field]: explainAuthError(error) };
    }
    trackEvent('email' in entered ? 'auth:signed_up_email' : 'auth:signed_up_phone');
    setAsked({ contact: entered, password, isCodeDoubtful: mayHaveSentCode(error), askedAt: Date.now() });
    return undefined;
  };

  if (asked) return <VerifyOtp asked={asked} onBack={() => setAsked(null)} />;
  return (
    <AuthPage title="إنشاء حساب" text="بالبريد الإلكتروني أو برقم هاتفك.">
      <AuthForm onSubmit={signUp} validate={validate} submitLabel="إنشاء حساب" submitTestID="sign-up-button">
        <ContactField />
        <Passwords />
        <TurnstileField name="captchaToken" />
      </AuthForm>
      <LegalLinks />
    </AuthPage>
  );
}

function LegalLinks() {
  const { termsUrl, privacyUrl } = useLegalUrls();
  return (
    <View className="mt-4 flex-row flex-wrap items-center justify-center">
      <Text className="text-sm text-typography-600">إنشاء الحساب يعني الموافقة على</Text>
      <LegalLink href={termsUrl} text="شروط الخدمة" />
      <Text className="text-sm text-typography-600">و</Text>
      <LegalLink href={privacyUrl} text="سياسة الخصوصية" />
    </View>
  );
}

const LegalLink = ({ href, text }: { href: string; text: string }) => (
  <ExternalLink href={href} className="h-11 justify-center px-1">
    <Text className="text-primary-700 text-sm underline">{text}</Text>
  </ExternalLink>
);

/**
 * Reads the contact as it is typed, so the password fields come and go with the kind of contact.
 */
function Passwords() {
  const contact = useFormValue<string>('email_or_phone') ?? '';
  // The trim check keeps the password fields visible while the contact is still empty, whichever
  // kind toContact takes that for.
  if ('phone' in toContact(contact) && contact.trim()) return null;
  return (
    <>
      <AuthPasswordField<Values> name="password" label="كلمة المرور" validate={required} testID="new-password-input" />
      <AuthPasswordField<Values>
        name="password_confirmation"
        label="تأكيد كلمة المرور"
        validate={required}
        testID="confirm-password-input"
      />
    </>
  );
}

/** Whether this sign-in has opened the account. Both times are the server's: the device's clock may be wrong. */
const isNew = ({ created_at }: User, { access_token }: Session): boolean => {
  // A token without iat counts as issued infinitely late, so the account is taken for an old one
  // and left unchanged.
  const { iat = Number.POSITIVE_INFINITY } = readTokenClaims(access_token);
  // iat is in seconds and Date.parse gives milliseconds, hence the division. An account created at
  // 08:00:00 with a token issued at 08:00:05 gives 5 and is new; one created a day earlier gives
  // 86,405 and isn't.
  return iat - Date.parse(created_at) / 1000 < 60;
};

/**
 * The server opens a new account without its password and the consent to the terms when several were chosen, or a code was
 * asked for without one: it can't tell who was who. Here it is known what is the owner's.
 */
const keepSignUp = async (
  { contact, password, askedAt }: AskedCode,
  { user, session }: { user: User | null; session: Session | null },
) => {
  // Guards both updates below. Changing the password of an account that existed before would sign
  // out its other devices.
  if (!user || !session || !isNew(user, session)) return;
  const { auth } = supabase$.peek();
  // Uses the time of the request, since consent was given on the form and not when the code was
  // entered.
  if (!user.user_metadata.terms_accepted_at) {
    await auth.updateUser({ data: { terms_accepted_at: new Date(askedAt).toISOString() } });
  }
  // An identity with the provider 'email' is taken as proof that the account has a password. An
  // absent identity list counts as none, so the password from the form is then set.
  const hasPassword = user.identities?.some(({ provider }) => provider === 'email');
  // Phone sign-ups are left out: their kept password is not the random one that was sent.
  if ('email' in contact && !hasPassword) await auth.updateUser({ password });
};

function VerifyOtp({ asked, onBack }: { asked: AskedCode; onBack: () => void }) {
  const { contact, isCodeDoubtful, askedAt } = asked;
  const { trackEvent } = useTracking();
  const isEmail = 'email' in contact;
  const verify = async ({ otp }: { otp?: string }) => {
    // Comes before the server call, because accepting an old code could already open an account
    // from somebody else's sign-up.
    const refusal = refuseLateCode(askedAt);
    if (refusal) return { otp: refusal };
    const token = readCode(otp);
    const { data, error } = await supabase$
      .peek()
      .auth.verifyOtp('email' in contact ? { type: 'email', ...contact, token } : { type: 'sms', ...contact, token });
    if (error) return { otp: explainAuthError(error) };
    // Awaited, so the form stays in its submitting state until the account has been completed.
    await keepSignUp(asked, data);
    trackEvent('auth:verified_otp');
    return undefined;
  };
  return (
    <AuthPage
      title={`التحقق من ${isEmail ? 'عنوان البريد الإلكتروني' : 'رقم الهاتف'}`}
      text={
        isCodeDoubtful
          ? CODES_RUN_SHORT
          : `لقد أرسلنا رمز التحقق إلى ${isEmail ? 'عنوان بريدك الإلكتروني' : 'رقم هاتفك'}. يرجى إدخال الرمز للمتابعة`
      }
      contact={contactText(contact)}
      onBack={onBack}
    >
      <AuthForm onSubmit={verify} submitLabel="تأكيد" submitTestID="verify-otp-button">
        <CodeField<{ otp?: string }> name="otp" testID="otp-input" />
      </AuthForm>
    </AuthPage>
  );
}
