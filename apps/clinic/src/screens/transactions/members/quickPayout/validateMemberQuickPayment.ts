import { type PaymentFormValues, validatePayment } from '#/records/payments/quickPayment/quickPaymentForm';

export const validateMemberQuickPayment = (values: PaymentFormValues) =>
  validatePayment(values, {
    nothingChosen: 'يجب اختيار معالجة على الأقل',
    tooMuch: 'المبلغ المُدخَل أكبر من إجمالي المستحقات المتبقية للمعالجات المعروضة',
  });
