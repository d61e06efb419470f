/** The payment states by which a patient's treatments can be filtered. */
export const TREATMENT_PAYMENT_STATUS_VALUES = ['unpaid', 'partial', 'paid', 'overpaid'] as const;
export type TreatmentPaymentStatus = (typeof TREATMENT_PAYMENT_STATUS_VALUES)[number];

export const TREATMENT_PAYMENT_STATUS_LABELS: Readonly<Record<TreatmentPaymentStatus, string>> = {
  unpaid: 'غير مدفوعة',
  partial: 'مدفوعة جزئيًا',
  paid: 'مدفوعة بالكامل',
  overpaid: 'مدفوعة زيادة',
};
