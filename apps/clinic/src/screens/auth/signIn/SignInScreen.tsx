/*
 * Runs the sign-in as a small state machine: `step` names the current stage, and the render picks
 * the matching component. An email or phone leads to a password check or a one-time code, and both
 * paths pass the user's factors to `askForSecondFactor`, which moves on to the second-factor steps
 * if one is verified. Submit handlers return undefined on success, or an error keyed by the form
 * field that should show it. A ban noticed by `explain` replaces the whole flow.
 */
import { useState } from 'react';
import { readCode } from '#/components/forms/fieldKit/CodeField';
import { REQUIRED_ERROR } from '#/components/forms/validators';
import { needsMfaVerification } from '#/library/session/assuranceLevels';
import { noteRequestedLink } from '#/library/session/begunSignIn';
import { explainAuthError } from '#/library/session/explainAuthError';
import { isUserBannedError, mayHaveSentCode } from '#/library/session/getAuthErrorMessage';
import { supabase$ } from '#/library/session/supabase';
import { useSupabaseSession } from '#/library/session/useSupabaseSession';
import { leaveTo } from '#/library/signOut/leaveTo';
import { useTracking } from '#/library/tracking/useTracking';
import { BannedState } from '../BannedState';
import { contactText, toContact } from '../contacts';
import { refuseLateCode } from '../refuseLateCode';
import type { MfaFactor } from '../stepUp/factors';
import { captchaOptions } from '../TurnstileField';
import { EnterCodeStep } from './EnterCodeStep';
import { EntryStep } from './EntryStep';
import { MfaRedirectHandler } from './MfaRedirectHandler';
import { MfaSelectStep } from './MfaSelectStep';
import { MfaVerifyStep } from './MfaVerifyStep';
import { endHalfSignIn, type SignInStep, secondFactorStep, verifiedFactors } from './signInSteps';

const START: SignInStep = { name: 'signIn' };

/** Every way into an account. Once the session is complete, the area around this screen lets the person in. */
export function SignInScreen() {
  const [session] = useSupabaseSession();
  const { trackEvent } = useTracking();
  const [step, setStep] = useState(START);
  const [isBanned, setIsBanned] = useState(false);

  const explain = (error: unknown) => {
    if (isUserBannedError(error)) setIsBanned(true);
    return explainAuthError(error);
  };

  // Tells whether a second factor is due. Factors that were enrolled but not verified don't count:
  // with only such ones the step stays unchanged and the answer is false.
  const askForSecondFactor = async (factors: readonly MfaFactor[] | undefined, contact: string) => {
    const verified = verifiedFactors(factors);
    if (verified.length > 0) setStep(await secondFactorStep(verified, contact));
    return verified.length > 0;
  };

  // Serves both the entry step and the code step. The sign-in event is tracked only if no second
  // factor remains.
  const signInWithPassword = async (email: string, password: string, options: ReturnType<typeof captchaOptions>) => {
    const { data, error } = await supabase$.peek().auth.signInWithPassword({ email, password, options });
    if (error) return { password: explain(error) };
    if (!(await askForSecondFactor(data.user?.factors, email))) trackEvent('auth:signed_in_email');
    return undefined;
  };

  if (isBanned) return <BannedState signOutLabel="العودة" onSignOut={async () => leaveTo('/auth')} />;
  if (step.name === 'signIn' && session && needsMfaVerification(session)) {
    return <MfaRedirectHandler session={session} onReady={setStep} />;
  }

  if (step.name === 'enterCode') {
    const { contact, isCodeDoubtful, askedAt, usePassword } = step;
    return (
      <EnterCodeStep
        contact={contact}
        isCodeDoubtful={isCodeDoubtful}
        usePassword={usePassword}
        onBack={() => setStep(START)}
        onUsePassword={() => setStep({ ...step, usePassword: true })}
        onSubmit={async ({ magicLinkCode, password, captchaToken }) => {
          // The test for an email also narrows the type: a contact by phone goes on to the code
          // check even if `usePassword` is set.
          if (usePassword && 'email' in contact) {
            return signInWithPassword(contact.email, password, captchaOptions(captchaToken));
          }
          // Judged by the time of the request, before the service is asked, so a refused code
          // causes no call to `verifyOtp`.
          const refusal = refuseLateCode(askedAt);
          if (refusal) return { magicLinkCode: refusal };
          const token = readCode(magicLinkCode);
          const { data, error } = await supabase$
            .peek()
            .auth.verifyOtp(
              'email' in contact ? { type: 'email', ...contact, token } : { type: 'sms', ...contact, token },
            );
          if (error) return { magicLinkCode: explain(error) };
          trackEvent('auth:verified_otp');
          trackEvent('email' in contact ? 'auth:signed_in_email' : 'auth:signed_in_phone');
          await askForSecondFactor(data.user?.factors, contactText(contact));
          return undefined;
        }}
      />
    );
  }
  // The session has to end before the step is reset. If it stayed, the entry step would find a
  // session that still needs its second factor and show `MfaRedirectHandler` again.
  const startOver = async () => {
    await endHalfSignIn();
    setStep(START);
  };
  if (step.name === 'mfaSelect') return <MfaSelectStep step={step} setStep={setStep} onBack={startOver} />;
  if (step.name === 'mfaVerify') return <MfaVerifyStep step={step} setStep={setStep} onBack={startOver} />;
  return (
    <EntryStep
      onSubmit={async ({ email_or_phone, password, captchaToken }) => {
        if (!email_or_phone) return { email_or_phone: REQUIRED_ERROR };
        const contact = toContact(email_or_phone);
        const options = captchaOptions(captchaToken);
        // A password counts only together with an email. A phone number, or an empty password,
        // leads to a one-time code.
        if ('email' in contact && password) return signInWithPassword(contact.email, password, options);
        const { error } = await supabase$.peek().auth.signInWithOtp({ ...contact, options });
        // An error doesn't prove that no code went out. In a doubtful case the flow continues to
        // the code step, which is told of the doubt.
        const isCodeDoubtful = mayHaveSentCode(error);
        if (error && !isCodeDoubtful) return { email_or_phone: explain(error) };
        if ('email' in contact) noteRequestedLink(contact.email);
        setStep({ name: 'enterCode', contact, isCodeDoubtful, askedAt: Date.now() });
        return undefined;
      }}
    />
  );
}
