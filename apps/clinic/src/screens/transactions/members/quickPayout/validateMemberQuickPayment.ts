/*
 * Checks the payout form by the rules of `validatePayment`, adding the messages for no chosen
 * treatment and for an amount above what is left.
 */
import type { AmountText } from '#/records/payments/excessQuestion';
import { type PaymentFormValues, validatePayment } from '#/records/payments/quickPayment/quickPaymentForm';

export const validateMemberQuickPayment = (values: PaymentFormValues, amountText: AmountText) =>
  validatePayment(values, {
    amountText,
    nothingChosen: 'يجب اختيار معالجة على الأقل',
    tooMuch: 'المبلغ المُدخَل أكبر من إجمالي المستحقات المتبقية للمعالجات المعروضة',
  });
