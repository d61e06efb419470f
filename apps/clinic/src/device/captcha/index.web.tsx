import { Turnstile } from '@marsidev/react-turnstile';
import type { CaptchaProps } from './CaptchaProps';

/** Shows a captcha widget on the sign-in screens. */
export const Captcha = ({ siteKey, onToken }: CaptchaProps) => (
  <Turnstile siteKey={siteKey} onSuccess={onToken} options={{ refreshExpired: 'auto', language: 'ar' }} />
);
