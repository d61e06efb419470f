import { getIn } from 'final-form';
import type { ComponentProps, ReactNode } from 'react';
import { useEffect, useRef } from 'react';
import { useForm } from 'react-final-form';
import { Field } from '#/components/Field';
import { AmountCurrencyInput } from '#/components/money/AmountCurrencyInput';
import { reconcileWalletKey, type WalletContext } from '#/components/money/walletSelectItems';
import type { AmountValue } from '#/utils/evaluateExpression';
import {
  amountPairingError,
  composeValidatorsSync,
  currencyPairingError,
  isBlank,
  type Validator,
} from '../validators';
import type { FormValues } from './EnhancedForm';
import type { FieldName } from './fieldName';
import { useFieldErrors } from './useFieldErrors';
import { useIsSubmitting } from './useIsSubmitting';
import { useKeptField } from './useKeptField';
import { checkExpression } from './valueFields';

type WalletFieldProps<Values> = Omit<WalletContext, 'walletKey'> & { name: FieldName<Values> };
type UnitOption = { value: string | null; label: string };

type Props<Values> = Pick<
  ComponentProps<typeof AmountCurrencyInput>,
  | 'ref'
  | 'placeholder'
  | 'autoFocus'
  | 'currencyOptions'
  | 'isCurrencyReadOnly'
  | 'renderCurrencyTrigger'
  | 'isDisabled'
  | 'isJoined'
  | 'testID'
> & {
  label?: string;
  /** Marks the label as optional. */
  isOptional?: boolean;
  amountName: FieldName<Values>;
  currencyName: FieldName<Values>;
  validateAmount?: Validator<AmountValue>;
  validateCurrency?: Validator<string>;
  /** Both may stay empty. */
  isPairOptional?: boolean;
  unit?: { name: FieldName<Values>; options: readonly UnitOption[]; label: string };
  wallet?: WalletFieldProps<Values>;
  /** Called when another currency was chosen, after the form has it. */
  onChooseCurrency?: (currency: string) => void;
  /** Chosen with the first amount, if no currency was chosen before. */
  defaultCurrency?: string;
  helperText?: ReactNode;
};

const asItIs = { parse: <Value,>(value: Value) => value, format: <Value,>(value: Value) => value, allowNull: true };
const NO_UNIT_KEY = '__null__';
const NO_WALLET = '\u0000';

/** An amount with its currency, and optionally a wallet and a unit: one line with one message. */
export function AmountCurrencyField<Values>({
  label,
  isOptional,
  amountName,
  currencyName,
  validateAmount,
  validateCurrency,
  isPairOptional = false,
  unit,
  wallet,
  onChooseCurrency,
  defaultCurrency,
  helperText,
  isDisabled = false,
  ...input
}: Props<Values>) {
  const form = useForm();
  // Read from the form: during validation, the fields' own state is still the former one.
  const read = (name: string) => getIn(form.getState().values, name);
  const check = composeValidatorsSync(validateAmount, checkExpression);
  const amount = useKeptField<Values, AmountValue>(amountName, {
    ...asItIs,
    validate: (value) => check(value) ?? amountPairingError(value, read(currencyName), isPairOptional),
  });
  const currency = useKeptField<Values, string>(currencyName, {
    ...asItIs,
    validate: (value) => validateCurrency?.(value) ?? currencyPairingError(read(amountName), value),
  });
  // Hooks can't be conditional: without a wallet or unit, they bind to names that nobody reads.
  const walletKey = useKeptField<FormValues, string | null>(wallet?.name ?? NO_WALLET, asItIs);
  const unitKey = useKeptField<FormValues, string | null>(unit?.name ?? `${NO_WALLET}unit`, asItIs);
  const errors = useFieldErrors();
  const isSubmitting = useIsSubmitting();
  const error = errors[amountName] ?? errors[currencyName];

  // The wallet follows the currency only if that was changed here: a record's wallet may rightly have another currency.
  const before = useRef(currency.input.value);
  useEffect(() => {
    const previous = before.current;
    before.current = currency.input.value;
    const key = walletKey.input.value;
    if (!wallet || !key || previous === currency.input.value || !currency.meta.modified) return;
    const isKnown = wallet.wallets.some(({ id }) => id === key) || key === wallet.defaultWalletKey(previous);
    const fitting = reconcileWalletKey({ ...wallet, walletKey: key }, currency.input.value);
    if (isKnown && fitting && fitting !== key) walletKey.input.onChange(fitting);
  }, [wallet, walletKey.input, currency.input.value, currency.meta.modified]);

  const isIncomplete = isBlank(amount.input.value) || isBlank(currency.input.value);
  const keyOf = (value: string | null | undefined) => value || NO_UNIT_KEY;
  return (
    <Field label={label} isOptional={isOptional} error={error} helper={helperText}>
      {() => (
        <AmountCurrencyInput
          {...input}
          label={label}
          amount={amount.input.value}
          onAmountChange={(typed) => {
            amount.input.onChange(typed);
            if (defaultCurrency && !isBlank(typed) && isBlank(currency.input.value)) {
              currency.input.onChange(defaultCurrency);
            }
          }}
          onAmountBlur={() => amount.input.onBlur()}
          currency={currency.input.value || ''}
          onCurrencyChange={(code) => {
            currency.input.onChange(code);
            currency.input.onBlur();
            onChooseCurrency?.(code);
          }}
          isInvalid={error !== undefined}
          isDisabled={isDisabled || isSubmitting}
          isCurrencyClearable={isPairOptional}
          walletMode={
            wallet && {
              ...wallet,
              walletKey: walletKey.input.value || null,
              onWalletChange: (key, code) =>
                form.batch(() => {
                  // Set first, so that the effect above doesn't replace the wallet that was just chosen.
                  before.current = code;
                  currency.input.onChange(code);
                  walletKey.input.onChange(key);
                }),
            }
          }
          unitPicker={
            unit && {
              label: unit.label,
              options: unit.options.map((option) => ({ key: keyOf(option.value), label: option.label })),
              value: keyOf(isIncomplete ? unit.options[0]?.value : unitKey.input.value),
              onChange: (key) => unitKey.input.onChange(key === NO_UNIT_KEY ? null : key),
              isDisabled: isIncomplete,
            }
          }
        />
      )}
    </Field>
  );
}

type UnitProps<Values> = Omit<Props<Values>, 'unit'> & {
  unitName: FieldName<Values>;
  unitOptions: readonly UnitOption[];
  unitLabel: string;
};

/** A price: an amount, its currency, and what it is for. */
export const AmountCurrencyUnitField = <Values,>({ unitName, unitOptions, unitLabel, ...field }: UnitProps<Values>) => (
  <AmountCurrencyField<Values> {...field} unit={{ name: unitName, options: unitOptions, label: unitLabel }} />
);
