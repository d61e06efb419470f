import { useValue } from '@legendapp/state/react';
import { useEffect, useState } from 'react';
import { useField, useFormState } from 'react-final-form';
import { required } from '#/components/forms/validators';
import { Text } from '#/components/Text';
import { Captcha } from '#/device/captcha';
import { env$ } from '#/library/environment/environment';

/** The captcha's token, as the sign-in service expects it among its options; nothing where it has no captcha. */
export const captchaOptions = (captchaToken: string | undefined): { captchaToken?: string } =>
  env$.captchaEnabled.peek() ? { captchaToken } : {};

/** Cloudflare's captcha, where the sign-in service requires one. */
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
  // The service accepts each token once, so the next attempt needs another.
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
