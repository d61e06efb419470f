/*
 * Feeds typed numbers to the schema and compares the stored form, or the whole list of messages,
 * so the order of the checks counts too.
 */
import { expect, it } from 'vitest';
import { mobilePhoneSchema } from './mobilePhoneSchema.ts';

const MISSING = 'هذا الحقل إجباريّ';
const NO_COUNTRY = 'أدخل رقم الهاتف مع رمز الدولة، مثل \u200e+963.';
const NO_NUMBER = 'رقم الهاتف غير صحيح';
const NO_MOBILE = 'نوع رقم الهاتف غير مدعوم. أدخل رقم هاتف جوّال.';

it.each([
  [' +963 944 123 456 ', '+963944123456'],
  ['+٩٦٣ ٩٤٤ ١٢٣ ٤٥٦', '+963944123456'],
  ['+963 0944 123 456', '+963944123456'],
  ['\u2066+963\u200e \u200e944\u200e \u200e123\u200e \u200e456\u2069', '+963944123456'],
  ['+964 770 123 4567', '+9647701234567'],
])('reads "%s"', (typed, phone) => {
  expect(mobilePhoneSchema.parse(typed)).toBe(phone);
});

// Blank text is trimmed to nothing and fails both the length and the "+" check, hence two
// messages. The transform doesn't run after a failed check, so NO_NUMBER isn't added.
it.each([
  ['   ', [MISSING, NO_COUNTRY]],
  ['0944 123 456', [NO_COUNTRY]],
  ['963944123456', [NO_COUNTRY]],
  ['+963 944', [NO_NUMBER]],
  ['+963 11 223 3445', [NO_MOBILE]],
])('refuses "%s"', (typed, messages) => {
  expect(mobilePhoneSchema.safeParse(typed).error?.issues.map(({ message }) => message)).toEqual(messages);
});
