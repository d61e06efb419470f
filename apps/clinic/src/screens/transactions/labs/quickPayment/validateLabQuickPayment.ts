/*
 * Runs the shared payment form check with lab wording for two errors: no work chosen, and a total
 * above what is left.
 */
import type { AmountText } from '#/records/payments/excessQuestion';
import { type PaymentFormValues, validatePayment } from '#/records/payments/quickPayment/quickPaymentForm';

export const validateLabQuickPayment = (values: PaymentFormValues, amountText: AmountText) =>
  validatePayment(values, {
    amountText,
    nothingChosen: 'يجب اختيار عمل مخبري واحد على الأقل',
    tooMuch: 'لا يمكن أن يكون مجموع الدفعات أكبر من إجماليّ المبالغ المتبقّية للأعمال المخبرية',
  });
