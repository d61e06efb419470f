import { type Ref, useState } from 'react';
import { TextInput, type TextInputProps } from 'react-native';
import { useLocale } from '#/library/locale/LocaleProvider';
import { type AmountValue, evaluateExpression } from '#/utils/evaluateExpression';
import { mergeClasses } from '#/utils/mergeClasses';
import { type DecimalMark, toPlainNumbers } from '#/utils/toPlainNumbers';
import { useFieldMessage } from '../Field';
import { inputLook } from '../inputLook';
import { placeholderLook } from '../placeholderLook';
import { selectOnFocus } from '../selectOnFocus';

/** The form's value for a typed text: its result, an empty string, or the text itself while it is invalid. */
const worthOf = (text: string, decimalMark: DecimalMark): number | string =>
  text.trim() === '' ? '' : (evaluateExpression(text, decimalMark) ?? text);

/**
 * As on a calculator, a number that is typed over an amount takes its place, and a sign reckons on with it: "+250" adds
 * to it, though the whole amount is selected.
 */
const reckonOn = (former: string, typed: string, decimalMark: DecimalMark) =>
  /^[-+*/]$/.test(toPlainNumbers(typed)) && /^[\d.]+$/.test(toPlainNumbers(former, decimalMark))
    ? former + typed
    : typed;

/**
 * Binds a text field to an amount. The typed text stays visible until the field loses the focus, or the amount is set
 * elsewhere; the form gets the result at once.
 */
export const useCalculableInputValue = ({
  value,
  onChange,
}: {
  value: AmountValue;
  onChange: (value: number | string) => void;
}) => {
  const { numberFormatter, decimalMark } = useLocale();
  const [draft, setDraft] = useState<{ text: string; worth: number | string }>();
  const shown = typeof value === 'number' ? numberFormatter.format(value) : (value ?? '');
  // On phones, the field keeps the focus while a button or the calculator sets another amount.
  const current = draft && draft.worth === (value ?? '') ? draft.text : shown;
  return {
    value: current,
    onChangeText: (typed: string) => {
      const text = reckonOn(current, typed, decimalMark);
      const worth = worthOf(text, decimalMark);
      setDraft({ text, worth });
      onChange(worth);
    },
    onBlur: () => setDraft(undefined),
  };
};

type Props = Omit<TextInputProps, 'value' | 'onChange' | 'onChangeText'> & {
  ref?: Ref<TextInput>;
  value: AmountValue;
  onChange: (value: number | string) => void;
  isInvalid?: boolean;
  isDisabled?: boolean;
  isReadOnly?: boolean;
};

/** A number that may be written as arithmetic: 1500+250*2. */
export function MathNumberInput({
  value,
  onChange,
  isInvalid,
  isDisabled,
  isReadOnly,
  onFocus,
  onBlur,
  className,
  ...props
}: Props) {
  const message = useFieldMessage();
  const bound = useCalculableInputValue({ value, onChange });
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
