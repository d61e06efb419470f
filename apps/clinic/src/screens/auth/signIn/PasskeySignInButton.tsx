/*
 * Puts a button for passkey sign-in into the surrounding react-final-form form, whose captcha
 * token it borrows. A press runs `signInWithPasskey` with that token and hands the result to
 * `setSessionFromPasskeyAuth`; if either throws, the explanation appears as an alert below the
 * button. Where passkeys aren't supported, nothing is rendered.
 */
import KeyRound from 'lucide-react-native/icons/key-round';
import { useState } from 'react';
import { useForm } from 'react-final-form';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { Text } from '#/components/Text';
import { explainFailure } from '#/library/explainFailure';
import {
  isPasskeySupported,
  setSessionFromPasskeyAuth,
  signInWithPasskey,
} from '#/library/session/passkeys/passkeyClient';
import { captchaOptions } from '../TurnstileField';

/** Signs in by a passkey of the account, with nothing typed. */
export function PasskeySignInButton() {
  const form = useForm();
  const [isBusy, setIsBusy] = useState(false);
  const [failure, setFailure] = useState('');
  if (!isPasskeySupported()) return null;
  const signIn = async () => {
    setIsBusy(true);
    setFailure('');
    try {
      // Read at the press, so the token is the one the form holds at that moment, not the one from
      // an earlier render.
      const { captchaToken } = captchaOptions(form.getState().values.captchaToken);
      await setSessionFromPasskeyAuth(await signInWithPasskey(captchaToken));
    } catch (error) {
      setFailure(explainFailure(error, 'فشل تسجيل الدخول بمفتاح المرور'));
    }
    setIsBusy(false);
  };
  return (
    <>
      <Button
        variant="outline"
        size="lg"
        className="mt-3 w-full"
        isLoading={isBusy}
        testID="passkey-sign-in-button"
        onPress={signIn}
      >
        <ButtonIcon as={KeyRound} />
        <ButtonText>تسجيل الدخول بمفتاح المرور</ButtonText>
      </Button>
      {failure ? (
        <Text role="alert" className="mt-2 text-center text-error-700 text-sm">
          {failure}
        </Text>
      ) : null}
    </>
  );
}
