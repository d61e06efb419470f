import { z } from 'zod';
import { REASON_LENGTH } from './reasonLength.ts';

/** Why an account or a clinic is banned, in the order in which the reasons are offered. */
export const BAN_REASON_LABELS = {
  automation_or_bot: 'استخدام آلي أو روبوتات',
  multiple_accounts: 'حسابات متعدّدة لنفس الشخص',
  unsupported_country: 'دولة غير مدعومة',
  terms_violation: 'مخالفة شروط الخدمة',
  payment_fraud: 'احتيال في الدفع',
  other: 'سبب آخر',
} as const;
export type BanReason = keyof typeof BAN_REASON_LABELS;

export const banReasonSchema = z.enum(Object.keys(BAN_REASON_LABELS) as BanReason[]);
/** A note that may be empty, where the chosen reason is enough. */
export const optionalNoteSchema = z.string().trim().max(REASON_LENGTH.max, 'النصّ طويل جدًّا (١٠٠٠ محرف على الأكثر).');
export const banNoteSchema = optionalNoteSchema.min(REASON_LENGTH.min, 'اكتب السبب بكلمات قليلة.');

export const banFormSchema = z.object({ reason: banReasonSchema, note: banNoteSchema });
export const BAN_FORM_DEFAULTS: z.input<typeof banFormSchema> = { reason: 'terms_violation', note: '' };
export const unbanFormSchema = z.object({ note: banNoteSchema });
