import { PlainDateFieldISO } from '#/components/forms/fieldKit/dateFields';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { PAID_DATE_PILLS } from '../money/paidDatePills';
import type { ExpenseRecord } from './expense/expenseRecord';
import type { PaymentRecord } from './payment/paymentRecord';

type Props = {
  /** Said as long as there is no date of payment. */
  unpaidHint: string;
  /** Begins the names by which tests find the fields. */
  testID: string;
};

/** When money changed hands, `paid_at`, or else when it is expected to, `due_at`. */
export function PaidOrDueFields({ unpaidHint, testID }: Props) {
  const isPaid = Boolean(useFormValue<string>('paid_at'));
  const isDue = Boolean(useFormValue<string>('due_at'));
  return (
    <>
      <PlainDateFieldISO<PaymentRecord | ExpenseRecord>
        name="paid_at"
        label="تاريخ الدفع"
        placeholder="لم تُدفع بعد"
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
          isClearable
          // Money that neither changed hands nor is expected to would be found in no list.
          validate={(dueAt: string) => (isPaid || dueAt ? undefined : 'يجب اختيار يوم الدفع أو يوم الاستحقاق')}
          testID={`${testID}-due-at`}
        />
      )}
    </>
  );
}
