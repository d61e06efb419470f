/*
 * Leads the user from an e-mailed code to a new password in three steps held in one state
 * variable. Verifying the code yields a session, which is marked as a recovery before the password
 * form appears. Saving the password or leaving the form ends that recovery. Errors travel back to
 * the form as objects keyed by field name, while undefined means that the submission succeeded.
 */
import { DEFAULT_PASSWORD_MIN_LENGTH } from '@quorvelane/domain/textLimits';
import { useLocalSearchParams, useRouter } from 'expo-router';
import CircleCheck from 'lucide-react-native/icons/circle-check';
import { useState } from 'react';
import { AuthPage } from '#/components/entry/AuthPage';
import { CodeField, readCode } from '#/components/forms/fieldKit/CodeField';
import { required, validateEmail } from '#/components/forms/validators';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { useLocale } from '#/library/locale/LocaleProvider';
import { createLogger } from '#/library/logging/createLogger';
import { explainAuthError } from '#/library/session/explainAuthError';
import { CODES_RUN_SHORT, passwordTooShortMessage } from '#/library/session/getAuthErrorMessage';
import { endPasswordRecovery, isPasswordRecovery, startPasswordRecovery } from '#/library/session/passwordRecovery';
import { supabase$ } from '#/library/session/supabase';
import { useSupabaseSession } from '#/library/session/useSupabaseSession';
import { useTracking } from '#/library/tracking/useTracking';
import { AuthForm, AuthPasswordField, AuthTextField } from './authParts';
import { TRY_AGAIN } from './ForgotPasswordScreen';
import { PASSWORDS_DIFFER } from './SignUpScreen';

const logger = createLogger('ResetPassword');

/** Asks for the code that was sent, then for a new password. */
export function ResetPasswordScreen() {
  // The session matters only for choosing the first step. The initializer below runs once per
  // mount, so a session that changes later doesn't move the step; the callbacks do.
  const [session] = useSupabaseSession();
  // After the code, an account with a second factor is asked for that on another page, and comes back here.
  const [step, setStep] = useState<'verify' | 'password' | 'success'>(() =>
    isPasswordRecovery(session) ? 'password' : 'verify',
  );
  if (step === 'verify') return <VerifyCode onVerified={() => setStep('password')} />;
  if (step === 'password') return <NewPassword onSaved={() => setStep('success')} />;
  return <Success />;
}

function VerifyCode({ onVerified }: { onVerified: () => void }) {
  const { trackEvent } = useTracking();
  // Both values come from the route. An address given there fills the e-mail field and locks it;
  // without one the user types it. A non-empty doubtful value replaces the text that says a code
  // was sent.
  const { email: sentTo, doubtful } = useLocalSearchParams<{ email?: string; doubtful?: string }>();
  // Exchanges the address and code for a session. The defaults cover fields left undefined, so
  // trim has a string to work on.
  const verify = async ({ email = '', token }: { email?: string; token?: string }) => {
    try {
      const { data, error } = await supabase$
        .peek()
        .auth.verifyOtp({ type: 'recovery', email: email.trim(), token: readCode(token) });
      // The auth client returns its own errors as a value, and these are explained under the code
      // field. Anything thrown goes to the catch block, is logged and asks for another try.
      if (error) return { token: explainAuthError(error) };
      // Must come before onVerified: a user who is sent off for a second factor returns to a fresh
      // mount, which finds the password step only through this mark.
      startPasswordRecovery(data.session);
    } catch (error) {
      logger.error('Failed to verify OTP', error);
      return { token: TRY_AGAIN };
    }
    // Both failure paths have returned by now, so the event counts accepted codes only.
    trackEvent('auth:verified_otp');
    onVerified();
    return undefined;
  };
  return (
    <AuthPage
      title="أدخل رمز التحقق"
      text={
        doubtful
          ? CODES_RUN_SHORT
          : 'تم إرسال رمز إعادة تعيين كلمة المرور إلى بريدك الإلكتروني. أدخل الرمز والبريد الإلكتروني المرتبط بحسابك.'
      }
    >
      <AuthForm
        initialValues={{ email: sentTo ?? '' }}
        onSubmit={verify}
        submitLabel="تحقق من الرمز"
        submitTestID="verify-reset-code-button"
      >
        <AuthTextField<{ email?: string }>
          name="email"
          label="البريد الإلكتروني"
          validate={validateEmail}
          inputMode="email"
          autoComplete="email"
          readOnly={Boolean(sentTo)}
          isDisabled={Boolean(sentTo)}
        />
        <CodeField<{ token?: string }> name="token" testID="otp-input" />
      </AuthForm>
    </AuthPage>
  );
}

type Passwords = { password?: string; confirmPassword?: string };

/**
 * Builds an errors object from the whole form, where an empty object means valid. Spreading an
 * empty string or false adds no keys, so a blank password gets no length message here; the field's
 * own required check handles it. For example, password '' with confirmation 'abc' yields only the
 * confirmPassword error.
 */
const checkPasswords = ({ password = '', confirmPassword = '' }: Passwords, numberFormatter: Intl.NumberFormat) => ({
  ...(password &&
    password.length < DEFAULT_PASSWORD_MIN_LENGTH && { password: passwordTooShortMessage(numberFormatter) }),
  ...(password !== confirmPassword && { confirmPassword: PASSWORDS_DIFFER }),
});

function NewPassword({ onSaved }: { onSaved: () => void }) {
  const { numberFormatter } = useLocale();
  const router = useRouter();
  const { trackEvent } = useTracking();
  /** The code has signed the user in: whoever remembers the old password needs no new one. */
  const leave = () => {
    // Recovery ends before the route changes, just as in save, so neither way out of this form
    // leaves it open.
    endPasswordRecovery();
    router.replace('/');
  };
  // Only the password is sent. The confirmation has already been compared by checkPasswords and
  // has no further use.
  const save = async ({ password }: Passwords) => {
    try {
      const { error } = await supabase$.peek().auth.updateUser({ password });
      if (error) return { password: explainAuthError(error) };
      // Skipped when the server refuses the password or the call throws. The recovery then goes on
      // and the user can try again in the same form.
      endPasswordRecovery();
    } catch (error) {
      logger.error('Failed to update password', error);
      return { password: TRY_AGAIN };
    }
    trackEvent('auth:reset_password');
    onSaved();
    return undefined;
  };
  return (
    <AuthPage title="إنشاء كلمة مرور جديدة" text="أدخل كلمة المرور الجديدة لحسابك." onBack={leave}>
      <AuthForm
        validate={(passwords: Passwords) => checkPasswords(passwords, numberFormatter)}
        onSubmit={save}
        submitLabel="تحديث كلمة المرور"
        submitTestID="update-password-button"
      >
        <AuthPasswordField<{ password?: string; confirmPassword?: string }>
          name="password"
          label="كلمة المرور الجديدة"
          placeholder="أدخل كلمة المرور الجديدة"
          validate={required}
          autoFocus
          testID="new-password-input"
        />
        <AuthPasswordField<{ password?: string; confirmPassword?: string }>
          name="confirmPassword"
          label="تأكيد كلمة المرور الجديدة"
          // Not a placeholder: on a phone the text is longer than the field.
          helperText="أدخل كلمة المرور مرة ثانية للتأكد من كتابتها بشكل صحيح"
          validate={required}
          testID="confirm-password-input"
        />
      </AuthForm>
    </AuthPage>
  );
}

/**
 * Uses replace instead of push, so that going back doesn't return to the finished reset.
 */
function Success() {
  const router = useRouter();
  return (
    <NonIdealState
      testID="reset-password-success"
      icon={stateIcon(CircleCheck)}
      title="تم تحديث كلمة المرور!"
      subtitle="تم تحديث كلمة المرور بنجاح. يمكنك الآن تسجيل الدخول باستخدام كلمة المرور الجديدة."
      action={{ label: 'تسجيل الدخول', onPress: () => router.replace('/auth/sign-in') }}
    />
  );
}
