import { z } from 'zod';
import { AuthError } from './AuthError.ts';

/** What the captcha widget delivers with its test site key. */
export const CAPTCHA_TEST_TOKEN = 'XXXX.DUMMY.TOKEN.XXXX';

const captchaInput = z.object({
  gotrue_meta_security: z.object({ captcha_token: z.string().nullish() }).nullish(),
});

/** This server asks no other one: it knows only the widget's test key. */
export const checkCaptcha = (body: unknown): void => {
  const { data } = captchaInput.safeParse(body);
  if (data?.gotrue_meta_security?.captcha_token !== CAPTCHA_TEST_TOKEN) {
    throw new AuthError(400, 'captcha_failed', 'captcha protection: request disallowed');
  }
};
