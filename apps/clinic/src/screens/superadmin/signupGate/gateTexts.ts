/*
 * Supplies the Arabic wording and badge tones for the gate's modes, the rule for reasons, and the
 * sentence that answers a domain check. The maps are keyed by GateMode, so a new mode fails to
 * compile until it has its texts. In the reason rule, the maximum counts surrounding spaces
 * although the minimum ignores them.
 */
import { arabicLine, isolateLtr } from '@quorvelane/domain/arabic';
import { REASON_LENGTH } from '@quorvelane/superadmin-db/reasonLength';
import { type DomainCheckResult, type GateMode, sayRegisteredAccounts } from '@quorvelane/superadmin-db/signUpGate';
import { z } from 'zod';
import type { BadgeTone } from '#/components/Badge';

export const GATE_MODE_LABELS: Record<GateMode, string> = {
  enforce: 'تطبيق',
  shadow: 'مراقبة',
  off: 'إيقاف',
};

export const GATE_MODE_DESCRIPTIONS: Record<GateMode, string> = {
  enforce: 'يُرفض إنشاء الحساب من النطاقات المحظورة.',
  shadow: 'لا يُرفض أي حساب — يُسجَّل فقط ما كان سيُرفض.',
  off: 'الفلتر متوقّف تمامًا ولا يُسجَّل شيء.',
};

/**
 * These are the badge's colours: shadow gets the warning tone because accounts still get through,
 * and off gets the error tone.
 */
export const GATE_MODE_ACTION: Record<GateMode, BadgeTone> = {
  enforce: 'success',
  shadow: 'warning',
  off: 'error',
};

/** Examples, as in empty fields. */
export const SAMPLE_DOMAIN = 'one-day-mail.example';
export const SAMPLE_PROVIDER = 'gmail.com';

/** A reason, which is sent as it was typed. Spaces around it don't count towards its minimum length. */
export const reasonSchema = (message: string) =>
  z
    .string()
    .max(REASON_LENGTH.max, 'النصّ طويل جدًّا (١٠٠٠ محرف على الأكثر).')
    .refine((reason) => reason.trim().length >= REASON_LENGTH.min, message);

/**
 * The domain is isolated as left-to-right text, since its dots and Latin letters could otherwise
 * be reordered within an Arabic sentence.
 */
const quote = (domain: string) => `«${isolateLtr(domain)}»`;

/** Says whether a domain is blocked, and why. */
export const describeCheck = (check: DomainCheckResult, formatNumber: (count: number) => string): string => {
  const { allowlistedAncestor, overrideMatch, overrideReason, vendoredMatch, existingAccounts } = check;
  // The order of these branches is the order of precedence. With mail.com as the allowlisted
  // ancestor and x.mail.com as an operator's match, the answer names mail.com and says that it
  // isn't refused.
  if (allowlistedAncestor) {
    return arabicLine(`${quote(allowlistedAncestor)} من مزوّدي البريد المعروفين — لا يُرفض ولا يمكن حظره.`);
  }
  // Comes before the built-in list, so a domain matched by both is explained by the operator's
  // decision. A null reason is replaced by a phrase saying that none was recorded.
  if (overrideMatch) return `محظور بقرار تشغيلي عبر ${quote(overrideMatch)} — ${overrideReason ?? 'بلا سبب مسجّل'}`;
  if (vendoredMatch) return `محظور عبر القائمة المدمجة (${quote(vendoredMatch)}).`;
  return `غير محظور. ${sayRegisteredAccounts(existingAccounts, formatNumber)} على هذا النطاق.`;
};
