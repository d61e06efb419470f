/*
 * Mounts a captcha whose tokens flow into the shared `CaptchaTokens`, and renders nothing when it
 * is off or has no site key.
 */
import { useValue } from '@legendapp/state/react';
import { useEffect, useState } from 'react';
import { Captcha } from '#/device/captcha';
import type { CaptchaTokens } from '#/library/deviceLink/CaptchaTokens';
import { env$ } from '#/library/environment/environment';

/** Keeps a captcha's token ready, where the sign-in service requires one. */
export function DeviceLinkCaptcha({ tokens }: { tokens: CaptchaTokens }) {
  const { captchaEnabled, turnstileSiteKey, origin } = useValue(env$);
  const [round, setRound] = useState(0);
  // When `tokens` asks for another round, the changed key remounts the captcha. What `attach`
  // returns serves as the effect's cleanup.
  useEffect(() => tokens.attach(() => setRound((last) => last + 1)), [tokens]);
  if (!captchaEnabled || !turnstileSiteKey) return null;
  return <Captcha key={round} siteKey={turnstileSiteKey} origin={origin} onToken={tokens.offer} />;
}
