/*
 * Lays out the inputs for one payout: the treatment picker, the amount with its currency and
 * wallet, the rate, the date and the notes. It must be rendered inside a react-final-form form,
 * because the values are read from and written to that form and nothing is stored here. The stored
 * row comes in separately as `payout`, and together with the values the form opened with it
 * decides which inputs are shown, required or locked.
 */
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
import { HandedOverRate } from '../HandedOverRate';
import { countedCurrencyOf, handedOverOf, isPaidInAnotherCurrency } from '../handedOver';
import { PaidOrDueFields } from '../PaidOrDueFields';
import type { PaymentRecord, PaymentRow } from '../payment/paymentRecord';
import { PayoutTreatmentComboboxField } from './PayoutTreatmentComboboxField';

type Props = {
  initialFocusRef: RefObject<TextInput | null>;
  memberId: string;
  /** Whether the page has already chosen the treatment. */
  isTreatmentGiven: boolean;
  /** The payout that is being corrected. */
  payout: PaymentRow | null;
};

/** The fields of a payout, for a form that holds a `PaymentRecord`. */
export function TransactionPaidToMemberRecordFormContent({
  initialFocusRef,
  memberId,
  isTreatmentGiven,
  payout,
}: Props) {
  // Subscribes to the initial values alone, so `opened` describes the payout as it was when the
  // form opened, whatever has been typed since.
  const opened = useFormState({ subscription: { initialValues: true } }).initialValues as PaymentRecord;
  // The form may hold a number or the text that was typed, so it is read into a number before it
  // is put into words.
  const amount = readAmount(useFormValue<number | string>('amount'));
  const currency = useFormValue<string>('currency') ?? '';
  // Takes the currency the form opened with, not the live one, so picking another currency doesn't
  // change the arguments of the option list.
  const currencyOptions = useCurrencyOptionsForRecord({ currency: opened.currency, createdAt: opened.created_at });
  const wallets = useWalletPickerWallets(opened.wallet_key);
  // A new payout has no row and is never foreign. For a foreign one the currency is locked,
  // because changing it would give the handed-over figure another meaning.
  const isForeign = payout !== null && isPaidInAnotherCurrency(payout);
  return (
    <>
      {!isTreatmentGiven && (
        <PayoutTreatmentComboboxField
          memberId={memberId}
          currency={countedCurrencyOf(payout, currency) ?? ''}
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
        isCurrencyReadOnly={isTreatmentGiven || isForeign}
        helperText={<AmountInWords amount={amount} />}
        // Where it isn't known how much was handed over, the field has the row's currency, but the money's wallet doesn't.
        wallet={wallets && !(isForeign && !handedOverOf(payout)) ? { ...wallets, name: 'wallet_key' } : undefined}
        testID="payout-amount"
      />
      <HandedOverRate row={payout} />
      <PaidOrDueFields unpaidHint="لا تُحسب الدفعة مدفوعة حتى يُختار تاريخها" testID="payout" />
      <TextAreaField<PaymentRecord> name="notes" label="ملاحظات" isOptional testID="payout-notes" />
    </>
  );
}
