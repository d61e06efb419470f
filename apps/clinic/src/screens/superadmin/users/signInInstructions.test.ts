/*
 * Fixes the whole text for an account with an e-mail address and a phone number, then the parts
 * that change when one or both are missing.
 */
import { expect, it } from 'vitest';
import { buildSignInInstructions } from './signInInstructions';

const appBaseUrl = 'https://app.example/ar';

it('names both ways to sign in, and keeps the order of the phone number', () => {
  const input = { name: ' هالة قبّاني ', email: 'hala@example.com', phone: '+963944123456', appBaseUrl };
  // The greeting has the name without its outer spaces, and the number stands between two
  // left-to-right marks.
  expect(buildSignInInstructions(input)?.split('\n')).toEqual([
    'مرحبًا هالة قبّاني،',
    'تمّ إنشاء حسابك في تطبيق كورفيلان.',
    '',
    'افتح التطبيق من هنا: https://app.example/ar',
    '',
    'يمكنك تسجيل الدخول ببريدك الإلكتروني أو برقم هاتفك:',
    '• البريد الإلكتروني: hala@example.com — يصلك رمز التحقّق إلى بريدك.',
    '• رقم الهاتف: \u200e+963944123456\u200e — يصلك رمز التحقّق عبر واتساب.',
    '',
    'أدخل الرمز في التطبيق لتسجيل الدخول.',
  ]);
});

it('names the only way to sign in, and gives no text for an account without any', () => {
  // A name or address made of spaces counts as missing once trimmed, so only the phone number is
  // offered.
  const byPhone = buildSignInInstructions({ name: '  ', email: ' ', phone: '+963944123456', appBaseUrl });
  expect(byPhone).toMatch(/^مرحبًا،\n/);
  expect(byPhone).toContain('سجّل الدخول برقم هاتفك: \u200e+963944123456\u200e\n');
  expect(byPhone).not.toContain('البريد');
  expect(buildSignInInstructions({ name: 'هالة', email: '', phone: null, appBaseUrl })).toBeNull();
});
