/*
 * Turns a second factor into the Arabic texts by which a user recognizes it and learns where to
 * find its code.
 */
import type { SecondFactor } from '#/library/session/usePhoneEnding';

export type MfaFactor = Pick<SecondFactor, 'id' | 'factor_type' | 'friendly_name' | 'status' | 'phone_ending'>;

const labels = {
  totp: 'تطبيق المصادقة',
  phone: 'رسالة واتساب',
  webauthn: 'مفتاح المرور',
  unknown: 'طريقة تحقّق أخرى',
};

/**
 * A type without a label of its own becomes 'unknown', so the result is a valid key of `labels`.
 */
export const factorKind = ({ factor_type }: Pick<MfaFactor, 'factor_type'>): keyof typeof labels =>
  Object.hasOwn(labels, factor_type) ? (factor_type as keyof typeof labels) : 'unknown';

/** `ending` tells phones apart, as `usePhoneEnding` says it. */
export const factorLabel = (factor: MfaFactor, ending?: string) => {
  const kind = factorKind(factor);
  // Empty parts drop out: the name "Work" alone gives "Work", without a separator.
  const name = [factor.friendly_name?.trim(), ending].filter(Boolean).join(' · ');
  if (!name) return labels[kind];
  return kind === 'unknown' ? name : `${labels[kind]} — ${name}`;
};

export const codeHelperText = (factor: MfaFactor | undefined, ending = 'هاتفك') => {
  if (!factor) return '';
  return factor.factor_type === 'phone'
    ? `أدخل الرمز المُرسَل عبر واتساب إلى ${ending}`
    : 'أدخل الرمز الظاهر في تطبيق المصادقة';
};
