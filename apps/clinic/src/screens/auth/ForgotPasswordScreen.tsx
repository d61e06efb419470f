/*
 * Asks for an email address, has Supabase send a reset code to it and moves on to the page where
 * the code is used. `sendCode` returns an error message under the name of the email field, or
 * undefined once it has navigated. The address travels in the route, so the next page knows whom
 * the code is for.
 */
import { useRouter } from 'expo-router';
import { AuthPage } from '#/components/entry/AuthPage';
import { validateEmail } from '#/components/forms/validators';
import { env$ } from '#/library/environment/environment';
import { createLogger } from '#/library/logging/createLogger';
import { explainAuthError } from '#/library/session/explainAuthError';
import { mayHaveSentCode } from '#/library/session/getAuthErrorMessage';
import { supabase$ } from '#/library/session/supabase';
import { useTracking } from '#/library/tracking/useTracking';
import { AuthForm, AuthTextField } from './authParts';
import { captchaOptions, TurnstileField } from './TurnstileField';

const logger = createLogger('ForgotPassword');
export const TRY_AGAIN = 'حدث خطأ ما. يرجى المحاولة مرة أخرى.';

/** Sends the code by which a forgotten password can be replaced. */
export function ForgotPasswordScreen() {
  const router = useRouter();
  const { trackEvent } = useTracking();

  const sendCode = async ({ email = '', captchaToken }: { email?: string; captchaToken?: string }) => {
    const address = email.trim();
    // Encoded because a plus sign in an address would otherwise be read as a space in the query.
    const resetPath = `/auth/reset-password?email=${encodeURIComponent(address)}` as const;
    let isCodeDoubtful = false;
    try {
      const { error } = await supabase$.peek().auth.resetPasswordForEmail(address, {
        ...captchaOptions(captchaToken),
        redirectTo: `${env$.peek().origin}${resetPath}`,
      });
      isCodeDoubtful = mayHaveSentCode(error);
      // Stops just for errors that rule out a sent code. With a doubtful one the user goes on, as
      // the code may have arrived.
      if (error && !isCodeDoubtful) return { email: explainAuthError(error) };
    } catch (error) {
      // Handles what is thrown, unlike the errors that Supabase returns in its result.
      logger.error('Failed to send password reset email', error);
      return { email: TRY_AGAIN };
    }
    trackEvent('auth:requested_password_reset');
    // `&` is right here because `resetPath` already has a query with the email.
    router.push(isCodeDoubtful ? `${resetPath}&doubtful=1` : resetPath);
    return undefined;
  };

  return (
    <AuthPage title="نسيت كلمة المرور؟" text="أدخل عنوان البريد الإلكتروني الذي استخدمته عندما أنشأت حسابك.">
      <AuthForm
        onSubmit={sendCode}
        submitLabel="إرسال رمز لاستعادة الحساب"
        submitTestID="forgot-password-submit-button"
      >
        <AuthTextField<{ email?: string }>
          name="email"
          label="عنوان البريد الإلكتروني"
          isLabelHidden
          placeholder="أدخل عنوان البريد الإلكتروني"
          validate={validateEmail}
          inputMode="email"
          autoComplete="email"
          autoFocus
          testID="forgot-password-email-input"
        />
        <TurnstileField name="captchaToken" />
      </AuthForm>
    </AuthPage>
  );
}
