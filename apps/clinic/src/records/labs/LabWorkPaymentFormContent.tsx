/*
 * Lays out the fields of a lab payment and leaves values, validation state and submission to the
 * form around it, so it must be rendered inside a React Final Form. The fields write to the names
 * in `PaymentValues`; the initial wallet decides which wallets are offered, and a button can copy
 * the remaining amount into the amount field.
 */
import type { RefObject } from 'react';
import { useForm, useFormState } from 'react-final-form';
import type { TextInput } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { AmountCurrencyField } from '#/components/forms/fieldKit/AmountCurrencyField';
import { PlainDateFieldISO } from '#/components/forms/fieldKit/dateFields';
import { TextAreaField } from '#/components/forms/fieldKit/textFields';
import { required } from '#/components/forms/validators';
import { useCurrencyOptionsForRecord } from '#/components/money/currencyOptions';
import { Text } from '#/components/Text';
import type { AmountValue } from '#/utils/evaluateExpression';
import { PAID_DATE_PILLS } from '../money/paidDatePills';
import { useWalletPickerWallets } from '../money/wallets/useWalletPickerWallets';

/**
 * The keys double as field names: `amount`, `currency`, `wallet_key`, `paid_at` and `notes` must
 * match what the submit handler reads.
 */
type PaymentValues = {
  amount?: AmountValue;
  currency?: string;
  wallet_key?: string | null;
  paid_at?: string | null;
  notes?: string | null;
};

type Props = {
  initialFocusRef: RefObject<TextInput | null>;
  itemName: string;
  /** The currency of the lab work; this form takes payments in no other. */
  currency: string;
  /**
   * In `currency`, since the button writes it into the amount as it stands, without converting it.
   * Zero or less hides the button.
   */
  remainingAmount: number;
};

/** The fields of a payment to a lab for one piece of work. */
export function LabWorkPaymentFormContent({ initialFocusRef, itemName, currency, remainingAmount }: Props) {
  const form = useForm<PaymentValues>();
  // Subscribes to the initial values alone, so typing in a field does not rerender this component
  // through this hook.
  const { initialValues } = useFormState({ subscription: { initialValues: true } });
  // Takes the wallet the payment was opened with, not the one now chosen, so an archived wallet
  // that holds the payment stays on offer after another is picked.
  const wallets = useWalletPickerWallets(initialValues?.wallet_key);
  const currencyOptions = useCurrencyOptionsForRecord({ currency });
  return (
    <>
      <Text className="mb-3 text-sm text-typography-600">{itemName}</Text>
      <AmountCurrencyField<PaymentValues>
        ref={initialFocusRef}
        label="المبلغ المدفوع للمخبر"
        amountName="amount"
        currencyName="currency"
        validateAmount={required}
        validateCurrency={required}
        currencyOptions={currencyOptions}
        isCurrencyReadOnly
        wallet={wallets && { ...wallets, name: 'wallet_key' }}
        testID="lab-payment-amount"
      />
      {remainingAmount > 0 && (
        <Button
          variant="link"
          size="sm"
          className="-mt-3 mb-2 self-start px-0"
          onPress={() => form.change('amount', remainingAmount)}
        >
          <ButtonText>كامل المبلغ المتبقي</ButtonText>
        </Button>
      )}
      <PlainDateFieldISO<PaymentValues> name="paid_at" label="دُفعت" tense="past" quickPills={PAID_DATE_PILLS} />
      <TextAreaField<PaymentValues> name="notes" label="ملاحظات" isOptional returnKeyType="done" />
    </>
  );
}
