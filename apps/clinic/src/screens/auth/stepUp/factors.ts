import type { Factor } from '@supabase/auth-js';

export type MfaFactor = Pick<Factor, 'id' | 'factor_type' | 'friendly_name' | 'status'>;

const labels = {
  totp: 'تطبيق المصادقة',
  phone: 'رسالة واتساب',
  webauthn: 'مفتاح المرور',
  unknown: 'طريقة تحقّق أخرى',
};

export const factorKind = ({ factor_type }: Pick<MfaFactor, 'factor_type'>): keyof typeof labels =>
  Object.hasOwn(labels, factor_type) ? (factor_type as keyof typeof labels) : 'unknown';

export const factorLabel = (factor: MfaFactor) => {
  const kind = factorKind(factor);
  const name = factor.friendly_name?.trim();
  if (!name) return labels[kind];
  return kind === 'unknown' ? name : `${labels[kind]} — ${name}`;
};

export const codeHelperText = (factor: MfaFactor | undefined) => {
  if (!factor) return '';
  return factor.factor_type === 'phone'
    ? 'أدخل الرمز المُرسَل إلى هاتفك عبر واتساب'
    : 'أدخل الرمز الظاهر في تطبيق المصادقة';
};
