import { roundToCents } from '@quorvelane/domain/currencies';
import { type Ref, useEffect, useEffectEvent, useState } from 'react';
import { TextInput, type TextInputProps } from 'react-native';
import { useDefaultCurrency } from '#/library/locale/clinicCurrencies';
import { useLocale } from '#/library/locale/LocaleProvider';
import { type AmountValue, evaluateExpression } from '#/utils/evaluateExpression';
import { mergeClasses } from '#/utils/mergeClasses';
import { type DecimalMark, toPlainNumbers } from '#/utils/toPlainNumbers';
import { useFieldMessage } from '../Field';
import { inputLook } from '../inputLook';
import { placeholderLook } from '../placeholderLook';
import { selectOnFocus } from '../selectOnFocus';

/** The form's value for a typed text: its result, an empty string, or the text itself while it is invalid. */
const worthOf = (text: string, decimalMark: DecimalMark, currency?: string): number | string =>
  text.trim() === '' ? '' : (evaluateExpression(text, decimalMark, currency) ?? text);

/**
 * As on a calculator, a number that is typed over an amount takes its place, and a sign reckons on with it: "+250" adds
 * to it, though the whole amount is selected.
 */
const reckonOn = (former: string, typed: string, decimalMark: DecimalMark) =>
  /^[-+*/]$/.test(toPlainNumbers(typed)) && /^[\d.]+$/.test(toPlainNumbers(former, decimalMark))
    ? former + typed
    : typed;

type Calculable = {
  value: AmountValue;
  onChange: (value: number | string) => void;
  /** The amount's currency, by which it is read. Until one is chosen, that is the clinic's own. */
  currency?: string | null;
  /** For a number that is no money. */
  isPercentage?: boolean;
};

/**
 * Binds a text field to an amount. The typed text stays visible until the field loses the focus, or the amount is set
 * elsewhere; the form gets the result at once.
 */
export const useCalculableInputValue = ({ value, onChange, currency: chosen, isPercentage = false }: Calculable) => {
  const { numberFormatter, decimalMark } = useLocale();
  const ownCurrency = useDefaultCurrency();
  const currency = isPercentage ? undefined : chosen || ownCurrency;
  const [draft, setDraft] = useState<{ text: string; worth: number | string; isLeft?: boolean }>();
  const typed = draft && draft.worth === (value ?? '') ? draft : undefined;
  const format = (amount: number) => numberFormatter.format(currency ? roundToCents(amount) : amount);
  const shown = typeof value === 'number' ? format(value) : (value ?? '');
  // On phones, the field keeps the focus while a button or the calculator sets another amount.
  const current = typed && !typed.isLeft ? typed.text : shown;

  // People type an amount before they choose what it is in: "7.500" are 7,500 pounds, but seven and a half dinars.
  const readAgain = useEffectEvent(() => {
    if (!typed) return;
    const worth = worthOf(typed.text, decimalMark, currency);
    if (worth === typed.worth) return;
    setDraft({ ...typed, worth });
    onChange(worth);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: whenever another currency was chosen
  useEffect(() => readAgain(), [currency]);

  return {
    value: current,
    onChangeText: (entered: string) => {
      const text = reckonOn(current, entered, decimalMark);
      const worth = worthOf(text, decimalMark, currency);
      setDraft({ text, worth });
      onChange(worth);
    },
    onBlur: () => setDraft((last) => last && { ...last, isLeft: true }),
  };
};

type Props = Omit<TextInputProps, 'value' | 'onChange' | 'onChangeText'> &
  Calculable & {
    ref?: Ref<TextInput>;
    isInvalid?: boolean;
    isDisabled?: boolean;
    isReadOnly?: boolean;
  };

/** A number that may be written as arithmetic: 1500+250*2. */
export function MathNumberInput({
  value,
  onChange,
  currency,
  isPercentage,
  isInvalid,
  isDisabled,
  isReadOnly,
  onFocus,
  onBlur,
  className,
  ...props
}: Props) {
  const message = useFieldMessage();
  const bound = useCalculableInputValue({ value, onChange, currency, isPercentage });
  return (
    <TextInput
      // Phones open a number pad: for arithmetic, they have the calculator.
      inputMode="decimal"
      // A click beside the amount would place the cursor before it, and make 20001500 of 2000.
      {...selectOnFocus(onFocus)}
      editable={!isDisabled && !isReadOnly}
      aria-invalid={isInvalid}
      {...message}
      {...placeholderLook}
      {...{ dir: 'ltr' }}
      className={mergeClasses(inputLook({ isInvalid, isDisabled }), 'text-right font-num', className)}
      {...props}
      {...bound}
      onBlur={(event) => {
        bound.onBlur();
        onBlur?.(event);
      }}
    />
  );
}
