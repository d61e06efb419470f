/*
 * Feeds getAuthErrorMessage and isPasswordFieldError with service errors, foreign errors and
 * values that are no errors at all. The expected sentences are written out here instead of
 * imported, so a changed wording in the code fails a row.
 */
import { AuthApiError, AuthRetryableFetchError, AuthWeakPasswordError } from '@supabase/auth-js';
import { expect, it } from 'vitest';
import { getAuthErrorMessage, isPasswordFieldError } from './getAuthErrorMessage';

const GENERIC = 'حدث خطأ ما';
const BANNED = 'تم حظر هذا الحساب. للاستفسار تواصل مع الدعم الفنّي';
const COMMON = 'كلمة المرور هذه شائعة وسهلة التخمين. يرجى اختيار كلمة مرور أخرى.';
/**
 * The count brings its noun along, because the form of the noun depends on the number.
 */
const atLeast = (count: string) => `يجب أن تتكون كلمة المرور من ${count} على الأقل.`;

const tooMany = (advice: string) => `محاولات كثيرة خلال وقت قصير. يرجى ${advice}.`;

const weak = (message: string, ...reasons: ('length' | 'characters' | 'pwned')[]) =>
  new AuthWeakPasswordError(message, 422, reasons);
const refusal = (code: string | undefined, message = '') => new AuthApiError(message, 400, code);

// Some rows guard an edge. A TypeError has no code, so its words about a ban are ignored;
// "constructor" must not find an inherited property; 2 lies outside the range 3 to 10 and takes
// the other noun; 150 seconds are told as 3 minutes.
it.each([
  [undefined, GENERIC],
  ['not an error', GENERIC],
  [new TypeError('fetch failed: user is banned'), GENERIC],
  [new AuthRetryableFetchError('Failed to fetch', 0), GENERIC],
  [refusal('user_banned'), BANNED],
  [refusal(undefined, 'USER IS BANNED'), BANNED],
  [refusal('constructor'), GENERIC],
  [refusal('unheard_of', 'requires aal2'), 'يتطلب هذا الإجراء التحقق بخطوتين أولاً'],
  [refusal('x', 'لا يمكن استخدام هذا العنوان لإنشاء حساب الآن'), 'لا يمكن استخدام هذا العنوان لإنشاء حساب الآن'],
  [weak('Password should be at least 8 characters.', 'length', 'pwned'), `${atLeast('8 أحرف')} ${COMMON}`],
  [weak('at least 12 characters', 'length'), atLeast('12 حرفًا')],
  [weak('at least 2 characters'), atLeast('2 حرفًا')],
  [weak('too short', 'length'), atLeast('6 أحرف')],
  [weak('weak'), 'كلمة المرور ضعيفة. يرجى اختيار كلمة مرور أقوى.'],
  [
    refusal('over_request_rate_limit', 'Too many tries. Try again in 150 seconds.'),
    tooMany('إعادة المحاولة بعد ٣ دقائق'),
  ],
  [
    refusal('over_sms_send_rate_limit', 'For security purposes, you can only request this after 1 second.'),
    tooMany('إعادة المحاولة بعد ثانية واحدة'),
  ],
  [refusal('over_email_send_rate_limit', 'Email rate limit'), tooMany('الانتظار قليلًا ثم إعادة المحاولة')],
])('explains the failure %s', (error, message) => {
  expect(getAuthErrorMessage(error)).toBe(message);
});

// validation_failed appears twice, since only its message tells which field is meant.
it.each([
  [null, false],
  [refusal('same_password'), true],
  [refusal('validation_failed', 'Password is required'), true],
  [refusal('validation_failed', 'Unable to validate email address'), false],
])('%s belongs under the password field: %s', (error, expected) => {
  expect(isPasswordFieldError(error)).toBe(expected);
});
