/*
 * Verifies the one factor chosen for this sign-in, by a typed code or, for webauthn, by a passkey
 * prompt. Both ways end in finish, which records the success; no further step is set from here. A
 * failure stays on the page, beside the code field or under the passkey button, and can be tried
 * again. Going back leads to the choice of factors if there are several, and otherwise to wherever
 * the parent's onBack goes.
 */
import KeyRound from 'lucide-react-native/icons/key-round';
import { useState } from 'react';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { AuthPage } from '#/components/entry/AuthPage';
import { CodeField, readCode } from '#/components/forms/fieldKit/CodeField';
import { Text } from '#/components/Text';
import { explainFailure } from '#/library/explainFailure';
import { explainAuthError } from '#/library/session/explainAuthError';
import { supabase$ } from '#/library/session/supabase';
import { usePhoneEnding } from '#/library/session/usePhoneEnding';
import { verifyFactor } from '#/library/session/verifyFactor';
import { useTracking } from '#/library/tracking/useTracking';
import { AuthForm } from '../authParts';
import { MfaHelpText } from './MfaHelpText';
import type { SignInStep } from './signInSteps';

/**
 * Phone is absent because its instruction includes the number's ending and is built in the
 * component. Other types fall back to a general text there.
 */
const instructions: Readonly<Record<string, string>> = {
  totp: 'أدخل رمز التحقق من تطبيق المصادقة الخاص بك',
  webauthn: 'استخدم مفتاح المرور الخاص بك للتحقق',
};

type Props = {
  step: Extract<SignInStep, { name: 'mfaVerify' }>;
  setStep: (step: SignInStep) => void;
  onBack: () => void;
};

/** Asks for the second factor: a code, or a passkey. */
export function MfaVerifyStep({ step: { factor, factors, contact, challengeId }, setStep, onBack }: Props) {
  const { trackEvent } = useTracking();
  const nameEnding = usePhoneEnding();
  const factorId = factor.id;
  const instruction =
    factor.factor_type === 'phone'
      ? `أدخل الرمز المرسل عبر واتساب إلى ${nameEnding(factor.phone_ending) ?? 'هاتفك'}`
      : instructions[factor.factor_type];

  // Two events, since the second factor also completes the sign-in as a whole. Call it only after
  // a verification succeeded.
  const finish = () => {
    trackEvent('auth:mfa_verified');
    trackEvent('auth:signed_in_email');
  };
  // The result follows the form's convention: an object keyed by field name puts the message at
  // that field, undefined means success. The challengeId comes from the step, so the code is
  // checked against the challenge that the step carries.
  const verifyCode = async ({ mfaCode }: { mfaCode?: string }) => {
    const error = await verifyFactor({ factorId, challengeId, code: readCode(mfaCode) });
    if (error) return { mfaCode: explainAuthError(error) };
    finish();
    return undefined;
  };

  return (
    <AuthPage
      title="التحقق بخطوتين"
      text={instruction ?? 'أدخل رمز التحقق'}
      // The contact is who signs in. Beside a code by phone it would look like that phone's whole number, which stays
      // secret.
      contact={factor.factor_type === 'phone' ? undefined : contact}
      onBack={factors.length > 1 ? () => setStep({ name: 'mfaSelect', factors, contact }) : onBack}
    >
      {factor.factor_type === 'webauthn' ? (
        <PasskeyButton factorId={factorId} onVerified={finish} />
      ) : (
        <AuthForm onSubmit={verifyCode} submitLabel="تحقق وسجل الدخول" submitTestID="verify-mfa-button">
          <CodeField<{ mfaCode?: string }> name="mfaCode" label="رمز التحقق بخطوتين" testID="mfa-code-input" />
        </AuthForm>
      )}
      <MfaHelpText />
    </AuthPage>
  );
}

/**
 * Keeps its own busy state and message, as a passkey has no form field that could show them.
 */
function PasskeyButton({ factorId, onVerified }: { factorId: string; onVerified: () => void }) {
  const [isBusy, setIsBusy] = useState(false);
  const [message, setMessage] = useState('');
  const verify = async () => {
    setIsBusy(true);
    // Clears the message of an earlier attempt, so that it doesn't stand beside the new prompt.
    setMessage('');
    try {
      const { error } = await supabase$.peek().auth.mfa.webauthn.authenticate({ factorId });
      if (error) setMessage(explainAuthError(error));
      else onVerified();
    } catch (error) {
      // Covers what is thrown instead of returned as error, with a fallback text about passkeys.
      setMessage(explainFailure(error, 'فشل التحقق بمفتاح المرور'));
    }
    // Reached after success and failure alike, because the catch doesn't rethrow; otherwise the
    // button would go on loading.
    setIsBusy(false);
  };
  return (
    <>
      <Button className="w-full" size="lg" isLoading={isBusy} onPress={verify} testID="verify-webauthn-button">
        <ButtonIcon as={KeyRound} />
        <ButtonText>تحقق بمفتاح المرور</ButtonText>
      </Button>
      {message !== '' && (
        <Text role="alert" className="mt-2 text-center text-error-600 text-sm">
          {message}
        </Text>
      )}
    </>
  );
}
