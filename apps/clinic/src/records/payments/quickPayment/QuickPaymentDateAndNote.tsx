import { useLayoutEffect } from 'react';
import { useForm } from 'react-final-form';
import { PlainDateFieldISO } from '#/components/forms/fieldKit/dateFields';
import { TextAreaField } from '#/components/forms/fieldKit/textFields';
import { PAID_DATE_PILLS } from '#/records/money/paidDatePills';
import type { PaymentFormValues } from './quickPaymentForm';

type Props = {
  /** False where an existing payment is changed. */
  startFresh?: boolean;
  isDateReadOnly?: boolean;
  dateHelperText?: string;
};

const ignore = () => {};

/** When a payment was made, and what is to be remembered of it. */
export function QuickPaymentDateAndNote({ startFresh = true, isDateReadOnly = false, dateHelperText }: Props) {
  const form = useForm();
  useLayoutEffect(() => {
    if (!startFresh) return;
    // A first value is taken once for each form: what is drawn anew, as in a wider window, keeps what was entered.
    for (const [name, initialValue] of [
      ['paid_at', new Date().toISOString()],
      ['notes', ''],
    ] as const) {
      form.registerField(name, ignore, {}, { initialValue });
    }
  }, [form, startFresh]);
  return (
    <>
      <PlainDateFieldISO<PaymentFormValues>
        name="paid_at"
        label="دُفعت"
        quickPills={PAID_DATE_PILLS}
        readOnly={isDateReadOnly}
        helperText={dateHelperText}
      />
      <TextAreaField<PaymentFormValues>
        name="notes"
        label="ملاحظات"
        isOptional
        isValidatable={false}
        returnKeyType="done"
        testID="quick-payment-notes"
      />
    </>
  );
}
