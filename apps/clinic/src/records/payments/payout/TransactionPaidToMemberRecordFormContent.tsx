import type { RefObject } from 'react';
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
import type { PaymentRecord } from '../payment/paymentRecord';
import { PayoutTreatmentComboboxField } from './PayoutTreatmentComboboxField';

type Props = {
  initialFocusRef: RefObject<TextInput | null>;
  memberId: string;
  /** Whether the page has already chosen the treatment. */
  isTreatmentGiven: boolean;
  /** Whether another currency was handed over than the payout's own. */
  isPaidInAnotherCurrency: boolean;
};

/** The fields of a payout, for a form that holds a `PaymentRecord`. */
export function TransactionPaidToMemberRecordFormContent({
  initialFocusRef,
  memberId,
  isTreatmentGiven,
  isPaidInAnotherCurrency,
}: Props) {
  const opened = useFormState({ subscription: { initialValues: true } }).initialValues as PaymentRecord;
  const amount = readAmount(useFormValue<number | string>('amount'));
  const currency = useFormValue<string>('currency') ?? '';
  const currencyOptions = useCurrencyOptionsForRecord({ currency: opened.currency, createdAt: opened.created_at });
  const wallets = useWalletPickerWallets(opened.wallet_key);
  return (
    <>
      {!isTreatmentGiven && (
        <PayoutTreatmentComboboxField
          memberId={memberId}
          currency={currency}
          paidTreatmentId={opened.treatment_id}
          // A stored payout has no treatment if that was deleted.
          isRequired={!opened.id || Boolean(opened.treatment_id)}
        />
      )}
      <AmountCurrencyField<PaymentRecord>
        ref={initialFocusRef}
        label="المبلغ"
        amountName="amount"
        currencyName="currency"
        currencyOptions={currencyOptions}
        validateAmount={required}
        validateCurrency={required}
        isCurrencyReadOnly={isTreatmentGiven || isPaidInAnotherCurrency}
        helperText={<AmountInWords amount={amount} />}
        // The field offers wallets of the row's currency, but this money is in a wallet of the one handed over.
        wallet={wallets && !isPaidInAnotherCurrency ? { ...wallets, name: 'wallet_key' } : undefined}
        testID="payout-amount"
      />
      <PaidOrDueFields unpaidHint="لا تُحسب الدفعة مدفوعة حتى يُختار تاريخها" testID="payout" />
      <TextAreaField<PaymentRecord> name="notes" label="ملاحظات" isOptional testID="payout-notes" />
    </>
  );
}
