import { useLayoutEffect } from 'react';
import { useForm } from 'react-final-form';
import { PlainDateFieldISO } from '#/components/forms/fieldKit/dateFields';
import { TextAreaField } from '#/components/forms/fieldKit/textFields';
import { useFieldErrors } from '#/components/forms/fieldKit/useFieldErrors';
import { PAID_DATE_PILLS } from '#/records/money/paidDatePills';
import type { PaymentFormValues } from './quickPaymentForm';

type Props = {
  /** False when an existing payment is edited: its date and note are not reset. */
  startFresh?: boolean;
  isDateReadOnly?: boolean;
  dateHelperText?: string;
};

const ignore = () => {};

/** The date and note of a payment. */
export function QuickPaymentDateAndNote({ startFresh = true, isDateReadOnly = false, dateHelperText }: Props) {
  const form = useForm();
  useLayoutEffect(() => {
    if (!startFresh) return;
    // final-form applies `initialValue` only once for each form. If the fields are mounted again, as when the window
    // becomes wider, they keep what was entered.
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
        tense="past"
        quickPills={PAID_DATE_PILLS}
        readOnly={isDateReadOnly}
        helperText={dateHelperText}
      />
      <TextAreaField<PaymentFormValues>
        name="notes"
        label="ملاحظات"
        isOptional
        isValidatable={'notes' in useFieldErrors()}
        returnKeyType="done"
        testID="quick-payment-notes"
      />
    </>
  );
}
