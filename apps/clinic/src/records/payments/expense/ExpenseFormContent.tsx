/*
 * Lays out the fields for recording or correcting an expense and decides which of them are shown,
 * required or locked. The values live in the surrounding form; only the amount is read back here,
 * to write it out in words. The rest follows from the stored expense, the page that opened the
 * form and the member's rights.
 */
import type { RefObject } from 'react';
import type { TextInput } from 'react-native';
import { AmountCurrencyField } from '#/components/forms/fieldKit/AmountCurrencyField';
import { TextAreaField } from '#/components/forms/fieldKit/textFields';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { required } from '#/components/forms/validators';
import { useCan } from '#/library/permissions/useCan';
import { AmountInWords } from '#/records/money/AmountInWords';
import { ExpenseCategoryComboboxField } from '#/records/money/expenseCategories/ExpenseCategoryComboboxField';
import { useWalletPickerWallets } from '#/records/money/wallets/useWalletPickerWallets';
import { readAmount } from '#/utils/evaluateExpression';
import { HandedOverRate } from '../HandedOverRate';
import { handedOverOf, isPaidInAnotherCurrency } from '../handedOver';
import { PaidOrDueFields } from '../PaidOrDueFields';
import { ExpenseTreatmentComboboxField } from './ExpenseTreatmentComboboxField';
import type { ExpenseRecord, ExpenseRow } from './expenseRecord';

type Props = {
  amountRef: RefObject<TextInput | null>;
  /** The expense that is being corrected. */
  expense: ExpenseRow | null | undefined;
  /**
   * Undefined away from a patient's page; treatments of all patients can then be chosen from.
   */
  patientId: string | undefined;
  /** Whether the page has already chosen the treatment. */
  isTreatmentGiven: boolean;
};

/** The fields of an expense, for a form that holds an `ExpenseRecord`. */
export function ExpenseFormContent({ amountRef, expense, patientId, isTreatmentGiven }: Props) {
  // The field may hold text that is still being typed, so it is read as a number before it is put
  // into words.
  const amount = readAmount(useFormValue<number | string>('amount'));
  const wallets = useWalletPickerWallets(expense?.wallet_id);
  // Members without this right may still record expenses for treatments.
  const canSpendOnClinic = useCan({ on: 'own_org_expenses', action: 'add' }).ok;
  // The treatment and the currency of a lab's expense are locked, as both come from the lab's
  // work.
  const isOfLab = Boolean(expense?.lab_work_item_id);
  // A new expense has no stored row to differ from, so its currency stays open.
  const isForeign = expense ? isPaidInAnotherCurrency(expense) : false;
  // On a patient's page a treatment is required. Elsewhere it is required only for a new expense
  // by a member who may not spend on the clinic itself; an old expense without a treatment can
  // still be corrected by them.
  return (
    <>
      <ExpenseCategoryComboboxField<ExpenseRecord> name="expense_category_id" testID="expense-category" />
      {!isTreatmentGiven && (
        <ExpenseTreatmentComboboxField
          patientId={patientId}
          keptTreatmentId={expense?.treatment_id}
          isRequired={patientId !== undefined || (!expense && !canSpendOnClinic)}
          readOnly={isOfLab}
        />
      )}
      <AmountCurrencyField<ExpenseRecord>
        ref={amountRef}
        label="المبلغ"
        amountName="amount"
        currencyName="currency"
        validateAmount={required}
        validateCurrency={required}
        isCurrencyReadOnly={isOfLab || isForeign}
        helperText={<AmountInWords amount={amount} />}
        // Where it isn't known how much was handed over, the field has the row's currency, but the money's wallet doesn't.
        wallet={
          wallets && !(expense && isForeign && !handedOverOf(expense)) ? { ...wallets, name: 'wallet_key' } : undefined
        }
        testID="expense-amount"
      />
      <HandedOverRate row={expense} />
      <PaidOrDueFields unpaidHint="لا تُحسب النفقة مدفوعة حتى يُختار تاريخها" testID="expense" />
      <TextAreaField<ExpenseRecord> name="notes" label="ملاحظات" isOptional testID="expense-notes" />
    </>
  );
}
