import type { MemberPaymentStatus } from './memberPage';

export const UNREALIZED_TOGGLE_LABEL = 'تضمين ما لم يدفعه المريض بعد';

/** How far a member's share of a treatment is paid. */
export const MEMBER_PAYMENT_STATUS_LABELS: Readonly<Record<MemberPaymentStatus, string>> = {
  unpaid: 'غير مدفوعة',
  'partially-paid': 'مدفوعة جزئيًا',
  'fully-paid': 'مدفوعة بالكامل',
  overpaid: 'مدفوعة بزيادة',
};
