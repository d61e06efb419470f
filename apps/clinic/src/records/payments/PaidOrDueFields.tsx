import { PlainDateFieldISO } from '#/components/forms/fieldKit/dateFields';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { PAID_DATE_PILLS } from '../money/paidDatePills';
import type { ExpenseRecord } from './expense/expenseRecord';
import type { PaymentRecord } from './payment/paymentRecord';

type Props = {
  /** Shown while there is no date of payment. */
  unpaidHint: string;
  /** Prefix of the fields' testIDs. */
  testID: string;
};

/** The dates of a payment: when it was paid (`paid_at`), or until then, when it is due (`due_at`). */
export function PaidOrDueFields({ unpaidHint, testID }: Props) {
  const isPaid = Boolean(useFormValue<string>('paid_at'));
  const isDue = Boolean(useFormValue<string>('due_at'));
  return (
    <>
      <PlainDateFieldISO<PaymentRecord | ExpenseRecord>
        name="paid_at"
        label="تاريخ الدفع"
        placeholder="لم تُدفع بعد"
        tense="past"
        quickPills={PAID_DATE_PILLS}
        isClearable
        helperText={isPaid ? undefined : unpaidHint}
        testID={`${testID}-paid-at`}
      />
      {(!isPaid || isDue) && (
        <PlainDateFieldISO<PaymentRecord | ExpenseRecord>
          name="due_at"
          label="تاريخ الاستحقاق"
          placeholder="لم يُحدَّد"
          tense="due"
          isClearable
          // No list shows money with neither date.
          validate={(dueAt: string) => (isPaid || dueAt ? undefined : 'يجب اختيار يوم الدفع أو يوم الاستحقاق')}
          testID={`${testID}-due-at`}
        />
      )}
    </>
  );
}
