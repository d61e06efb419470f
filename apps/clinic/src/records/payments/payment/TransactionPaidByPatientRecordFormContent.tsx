/*
 * Lays out the payment fields within a form that already holds the values. The props decide
 * whether the treatment can be seen or changed, and the opened record's initial values supply the
 * currency options and wallet choice. The amount alone is read as it is typed, to choose the hint
 * below it. PaymentRateNotice takes no props, since it reads the same form itself.
 */
import { type RefObject, useMemo } from 'react';
import { useFormState } from 'react-final-form';
import type { TextInput } from 'react-native';
import { AmountCurrencyField } from '#/components/forms/fieldKit/AmountCurrencyField';
import { TextAreaField } from '#/components/forms/fieldKit/textFields';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { required } from '#/components/forms/validators';
import { useCurrencyOptionsForRecord } from '#/components/money/currencyOptions';
import { AmountInWords } from '#/records/money/AmountInWords';
import { useWalletPickerWallets } from '#/records/money/wallets/useWalletPickerWallets';
import { readAmount } from '#/utils/evaluateExpression';
import { PaidOrDueFields } from '../PaidOrDueFields';
import { LeftToPay } from './LeftToPay';
import { PaidTreatmentComboboxField } from './PaidTreatmentComboboxField';
import { PaymentRateNotice } from './PaymentRateNotice';
import type { PaymentRecord, ReadOnlyFields } from './paymentRecord';

type Props = {
  initialFocusRef: RefObject<{ focus: () => void } | null>;
  patientProfileId: string;
  /**
   * For the treatment, 'hidden' leaves the field out and 'readOnly' shows it locked.
   */
  readOnlyFields: ReadOnlyFields;
  /**
   * Leaves out the treatment field whatever readOnlyFields says, and locks the currency if the
   * opened record has a rate.
   */
  isCreditDeposit: boolean;
};

/** The fields of a patient's payment, for a form that holds a `PaymentRecord`. */
export function TransactionPaidByPatientRecordFormContent({
  initialFocusRef,
  patientProfileId,
  readOnlyFields,
  isCreditDeposit,
}: Props) {
  // The record as it was opened. Typing doesn't change it, so the options derived from it stay put
  // during editing.
  const opened = useFormState({ subscription: { initialValues: true } }).initialValues as PaymentRecord;
  // Keeps one object until the currency or creation time changes, so the currency options don't
  // get a new record on each render.
  const record = useMemo(
    () => ({ currency: opened.currency, createdAt: opened.created_at }),
    [opened.currency, opened.created_at],
  );
  // Null stands for no readable amount: a new payment then shows what is left to pay. A stored
  // one, which has an id, shows the amount in words even then.
  const amount = readAmount(useFormValue<number | string>('amount'));
  const wallets = useWalletPickerWallets(opened.wallet_key);
  return (
    <>
      {!isCreditDeposit && readOnlyFields.treatment_id !== 'hidden' && (
        <PaidTreatmentComboboxField
          patientId={patientProfileId}
          paidTreatmentId={opened.treatment_id}
          readOnly={readOnlyFields.treatment_id === 'readOnly'}
        />
      )}
      <AmountCurrencyField<PaymentRecord>
        ref={initialFocusRef as RefObject<TextInput | null>}
        label="المبلغ"
        amountName="amount"
        currencyName="currency"
        currencyOptions={useCurrencyOptionsForRecord(record)}
        validateAmount={required}
        validateCurrency={required}
        isCurrencyReadOnly={isCreditDeposit && opened.rate != null}
        helperText={amount === null && !opened.id ? <LeftToPay /> : <AmountInWords amount={amount} />}
        wallet={wallets && { ...wallets, name: 'wallet_key' }}
        testID="payment-amount"
      />
      <PaymentRateNotice />
      <PaidOrDueFields unpaidHint="لا تُحسب الدفعة مقبوضة حتى يُختار تاريخها" testID="payment" />
      <TextAreaField<PaymentRecord> name="notes" label="ملاحظات" isOptional testID="payment-notes" />
    </>
  );
}
