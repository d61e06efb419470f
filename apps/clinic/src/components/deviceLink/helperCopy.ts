/*
 * Supplies the wording and links for signing in a device that has no session with the help of
 * another one. The kind of device at hand decides the question and the buttons: a phone is offered
 * the computer and the tablet, the other kinds only the phone. The actions are shared constants,
 * so that instructions on the signed-in device can quote the same labels.
 */
import type { Href } from 'expo-router';
import { forReader, gendered, type ReaderGender } from '#/library/user/gendered';

export type DeviceKind = 'phone' | 'tablet' | 'computer';
export type Helper = 'phone' | 'tablet';

/**
 * Falls back to 'phone' for undefined, an array or an unknown string, so the result is always a
 * key of HELPER_NAMES.
 */
export const parseHelper = (helper: unknown): Helper => (helper === 'tablet' ? 'tablet' : 'phone');

export const HELPER_NAMES = {
  phone: { yours: 'هاتفك', ready: 'هل هاتفك جاهز؟' },
  tablet: { yours: 'جهازك اللوحي', ready: 'هل جهازك اللوحي جاهز؟' },
} as const;

type HelperAction = { label: string; href: Href };
export const byComputer: HelperAction = { label: 'تسجيل الدخول بالكمبيوتر', href: '/auth/qr-scan' };
export const byTablet: HelperAction = { label: 'تسجيل الدخول بالجهاز اللوحي', href: '/auth/qr?helper=tablet' };
export const byPhone: HelperAction = { label: 'تسجيل الدخول بالهاتف', href: '/auth/qr?helper=phone' };

const ON_PHONE = gendered(
  'هل تستخدم التطبيق على الكمبيوتر أو الجهاز اللوحي؟',
  'هل تستخدمين التطبيق على الكمبيوتر أو الجهاز اللوحي؟',
);
const ELSEWHERE = gendered('هل تستخدم التطبيق على هاتفك؟', 'هل تستخدمين التطبيق على هاتفك؟');

/** Which signed-in device can help this one, which has no session. */
export const helperCopy = (kind: DeviceKind, gender: ReaderGender = null) =>
  kind === 'phone'
    ? { question: forReader(ON_PHONE, gender), actions: [byComputer, byTablet] }
    : { question: forReader(ELSEWHERE, gender), actions: [byPhone] };
