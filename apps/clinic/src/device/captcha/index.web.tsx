import { Turnstile } from '@marsidev/react-turnstile';
import type { CaptchaProps } from './CaptchaProps';

/** Asks whoever signs in to show that they are no machine. */
export const Captcha = ({ siteKey, onToken }: CaptchaProps) => (
  <Turnstile siteKey={siteKey} onSuccess={onToken} options={{ refreshExpired: 'auto', language: 'ar' }} />
);
