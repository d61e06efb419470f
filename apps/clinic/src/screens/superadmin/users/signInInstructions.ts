export type SignInInstructionsInput = {
  name?: string | null;
  email?: string | null;
  phone?: string | null;
  /** The application's address. */
  appBaseUrl: string;
};

const LTR_MARK = '\u200e';

/** Keeps "+" before the digits within an Arabic line. */
export const isolatePhone = (phone: string) => `${LTR_MARK}${phone}${LTR_MARK}`;

const waysIn = (email: string | undefined, phone: string | undefined): string[] => {
  if (email && phone) {
    return [
      'يمكنك تسجيل الدخول ببريدك الإلكتروني أو برقم هاتفك:',
      `• البريد الإلكتروني: ${email} — يصلك رمز التحقّق إلى بريدك.`,
      `• رقم الهاتف: ${isolatePhone(phone)} — يصلك رمز التحقّق عبر واتساب.`,
    ];
  }
  if (email) {
    return [`سجّل الدخول ببريدك الإلكتروني: ${email}`, 'اطلب رمز التحقّق، وسيصلك الرمز إلى بريدك الإلكتروني.'];
  }
  return phone
    ? [`سجّل الدخول برقم هاتفك: ${isolatePhone(phone)}`, 'اطلب رمز التحقّق، وسيصلك الرمز عبر واتساب على الرقم نفسه.']
    : [];
};

/** Tells a user how to sign in, but no password; null for an account without e-mail address and phone number. */
export const buildSignInInstructions = ({ appBaseUrl, ...user }: SignInInstructionsInput): string | null => {
  const name = user.name?.trim();
  const ways = waysIn(user.email?.trim(), user.phone?.trim());
  if (ways.length === 0) return null;
  return [
    name ? `مرحبًا ${name}،` : 'مرحبًا،',
    'تمّ إنشاء حسابك في تطبيق كورفيلان.',
    '',
    `افتح التطبيق من هنا: ${appBaseUrl}`,
    '',
    ...ways,
    '',
    'أدخل الرمز في التطبيق لتسجيل الدخول.',
  ].join('\n');
};
