/*
 * Shows the form fields of a transfer and works out from the current form values what they may
 * offer. The keys in `from` and `to` are looked up as wallets: the source decides which
 * destinations are listed, and the two currencies decide whether a received amount is asked for.
 * The currencies, the date and both amounts also go to the auto-fill hook, whose result feeds the
 * rate line. A destination that drops out of the list is cleared by an effect, so the form value
 * and the select stay in step.
 */
import ArrowDown from 'lucide-react-native/icons/arrow-down';
import { type RefObject, useEffect } from 'react';
import { useForm } from 'react-final-form';
import { type TextInput, View } from 'react-native';
import { PlainDateFieldISO } from '#/components/forms/fieldKit/dateFields';
import type { FieldName } from '#/components/forms/fieldKit/fieldName';
import { fillIn } from '#/components/forms/fieldKit/fillIn';
import { TextAreaField } from '#/components/forms/fieldKit/textFields';
import { useFieldErrors } from '#/components/forms/fieldKit/useFieldErrors';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { MathNumberInputField } from '#/components/forms/fieldKit/valueFields';
import { isBlank, required, type Validator } from '#/components/forms/validators';
import { Icon } from '#/components/Icon';
import type { FocusRef } from '#/components/layers/Modal.types';
import type { AmountValue } from '#/utils/evaluateExpression';
import { PAID_DATE_PILLS } from '../paidDatePills';
import { CrossCurrencyRateLine } from '../rates/CrossCurrencyRateLine';
import type { TransferValues } from './transferSides';
import { useWalletTransferAutoFill } from './useWalletTransferAutoFill';
import { WalletSelectField } from './WalletSelectField';
import { destinationsFor, type WalletTransferOption } from './walletTransferOptions';

type Props = {
  /**
   * The list in which the chosen source is looked up. `sources` is the part of it that the "from"
   * field offers.
   */
  options: readonly WalletTransferOption[];
  sources: readonly WalletTransferOption[];
  /** Whether the clinic's own wallets are still to come. */
  isLoading: boolean;
  crossCurrencyEnabled: boolean;
  /**
   * Set while a transfer is being edited, to the currency of its receiving wallet, because the
   * update refuses another currency. Undefined for a new transfer.
   */
  lockedToCurrency: string | undefined;
  initialFocusRef: FocusRef;
};

type AmountProps = {
  name: FieldName<TransferValues>;
  label: string;
  currency: string | undefined;
  validate: Validator;
  initialFocusRef?: FocusRef;
};

function TransferAmount({ name, initialFocusRef, ...field }: AmountProps) {
  // Errors are keyed by field name, so the presence of the key is what counts here, not the
  // message stored under it.
  const hasError = name in useFieldErrors();
  return (
    <MathNumberInputField<TransferValues>
      {...field}
      ref={initialFocusRef as RefObject<TextInput | null>}
      name={name}
      isValidatable={hasError}
      testID={`wallet-transfer-${name}`}
    />
  );
}

/**
 * Belongs to the received amount, which is rendered just for two wallets of different currencies.
 * A transfer within one currency is therefore not held up by an empty `toAmount`.
 */
const requireReceived: Validator = (value) => (isBlank(value) ? 'أدخل المبلغ الواصل' : undefined);

/** The fields of a transfer: both wallets, amounts, date and note. */
export function TransferBody({
  options,
  sources,
  isLoading,
  crossCurrencyEnabled,
  lockedToCurrency,
  initialFocusRef,
}: Props) {
  const form = useForm<TransferValues>();
  const errors = useFieldErrors();
  const [fromKey, toKey] = [useFormValue<string>('from'), useFormValue<string>('to')];
  // Undefined while no option has the chosen key. The currency passed on below is then undefined
  // too.
  const source = options.find(({ key }) => key === fromKey);
  const destinations = destinationsFor(source, options, crossCurrencyEnabled, lockedToCurrency);
  // Searched in `destinations` rather than in `options`, so a wallet that exists but doesn't suit
  // the present source counts as not chosen.
  const destination = destinations.find(({ key }) => key === toKey);
  const paidAt = useFormValue<string>('paid_at');
  // The two `useFormValue` calls inside the argument run on each render without a condition, as
  // hooks must.
  const rateState = useWalletTransferAutoFill({
    fromCurrency: source?.currency,
    toCurrency: destination?.currency,
    paidAt: typeof paidAt === 'string' ? paidAt : null,
    amount: useFormValue<AmountValue & {}>('amount'),
    toAmount: useFormValue<AmountValue & {}>('toAmount'),
  });

  // An empty `to` is not outdated: there is nothing to clear.
  const isOutdated = Boolean(toKey) && !destination;
  // The form is changed after rendering, not during it. Without this step it would keep a key that
  // the select no longer lists and that its validator turns down. Once `to` is null, `isOutdated`
  // is false and the effect has nothing more to do.
  useEffect(() => {
    if (isOutdated) fillIn(form, { to: null });
  }, [form, isOutdated]);

  // The received amount needs both wallets and two different currencies. Within one currency it
  // stays hidden, and the sent amount counts for both sides.
  return (
    <View className="gap-4">
      <View className="flex-row items-start gap-2">
        <View className="flex-[3]">
          <WalletSelectField
            name="from"
            label="من محفظة"
            options={sources}
            isLoading={isLoading}
            testID="wallet-transfer-from"
          />
        </View>
        <View className="flex-[2]">
          <TransferAmount
            name="amount"
            label="المبلغ المُرسَل"
            currency={source?.currency}
            validate={required}
            initialFocusRef={initialFocusRef}
          />
        </View>
      </View>
      <View className="-my-1 flex-row items-center gap-5">
        <View className="h-px flex-1 bg-outline-200" />
        <Icon as={ArrowDown} className="size-5 text-typography-500" />
        <View className="h-px flex-1 bg-outline-200" />
      </View>
      <View className="flex-row items-start gap-2">
        <View className="flex-[3]">
          <WalletSelectField
            name="to"
            label="إلى محفظة"
            options={destinations}
            isLoading={isLoading}
            testID="wallet-transfer-to"
          />
        </View>
        {source && destination && source.currency !== destination.currency && (
          <View className="flex-[2]">
            <TransferAmount
              name="toAmount"
              label="المبلغ الواصل"
              currency={destination.currency}
              validate={requireReceived}
            />
          </View>
        )}
      </View>
      <CrossCurrencyRateLine
        state={rateState}
        fromCurrency={source?.currency}
        toCurrency={destination?.currency}
        variant="walletTransfer"
        testID="wallet-transfer-rate"
      />
      <PlainDateFieldISO<TransferValues>
        name="paid_at"
        label="تاريخ التحويل"
        tense="past"
        quickPills={PAID_DATE_PILLS}
        isValidatable={'paid_at' in errors}
        testID="wallet-transfer-date"
      />
      <TextAreaField<TransferValues>
        name="note"
        label="ملاحظات"
        isOptional
        isValidatable={'note' in errors}
        testID="wallet-transfer-note"
      />
    </View>
  );
}
