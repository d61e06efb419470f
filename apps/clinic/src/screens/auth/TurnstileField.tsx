import { useValue } from '@legendapp/state/react';
import { useEffect, useState } from 'react';
import { useField, useFormState } from 'react-final-form';
import { required } from '#/components/forms/validators';
import { Text } from '#/components/Text';
import { Captcha } from '#/device/captcha';
import { env$ } from '#/library/environment/environment';

/** What the sign-in service wants to know beside the contact. */
export const captchaOptions = (captchaToken: string | undefined): { captchaToken?: string } =>
  env$.captchaEnabled.peek() ? { captchaToken } : {};

/** Shows that a person signs in, where the service asks for it. */
export function TurnstileField({ name }: { name: string }) {
  const isEnabled = useValue(env$.captchaEnabled);
  const siteKey = useValue(env$.turnstileSiteKey);
  const origin = useValue(env$.origin);
  return isEnabled && siteKey ? <Widget name={name} siteKey={siteKey} origin={origin} /> : null;
}

function Widget({ name, ...captcha }: { name: string; siteKey: string; origin: string }) {
  const { input, meta } = useField<string>(name, { validate: required });
  const [attempt, setAttempt] = useState(0);
  const { submitting } = useFormState({ subscription: { submitting: true } });
  const { onChange } = input;
  // The service takes each token once: whoever is refused needs another.
  useEffect(() => {
    if (!submitting) return;
    return () => {
      onChange('');
      setAttempt((last) => last + 1);
    };
  }, [submitting, onChange]);
  return (
    <>
      <Captcha key={attempt} {...captcha} onToken={input.onChange} />
      {meta.touched && meta.error && <Text className="mt-1 text-error-700 text-sm">{meta.error}</Text>}
    </>
  );
}
