/*
 * Takes a number as typed text, and stores it in the form as a number, or as the text itself where
 * it can't be read as one. The box remembers the text together with the value it gave. It shows
 * that text while the form still holds the same value, and otherwise writes the form's value in
 * the user's locale.
 */
import { useState } from 'react';
import { type BoundField, FormField } from '#/components/forms/fieldKit/FormField';
import { selectOnFocus } from '#/components/selectOnFocus';
import { TextBox } from '#/components/TextBox';
import { useLocale } from '#/library/locale/LocaleProvider';
import { type DecimalMark, toPlainNumbers } from '#/utils/toPlainNumbers';
import type { ResponseValues } from '../questionnaire/questionnaireResponse';
import { writeNumber } from './writeNumber';
import type { QuestionProps } from './YesNoField';

/** Returns typed text that is no number as it is, so that it stays in the form and can be corrected. */
const readNumber = (typed: string, decimalMark: DecimalMark): number | string => {
  const plain = toPlainNumbers(typed, decimalMark).trim();
  // "12." and ".5" pass, "1.2.3" and an empty text don't. Beyond 2^53 - 1, neighbouring integers
  // can't be told apart, so such input stays text.
  const isExact = /^[-+]?(\d+\.?\d*|\.\d+)$/.test(plain) && Math.abs(Number(plain)) <= Number.MAX_SAFE_INTEGER;
  return isExact ? Number(plain) : typed;
};

type Kind = { isWhole: boolean };

export const NumberField = ({ isWhole, ...question }: QuestionProps & Kind) => (
  <FormField<ResponseValues, number | string> {...question}>
    {(bound) => <NumberBox {...bound} isWhole={isWhole} />}
  </FormField>
);

function NumberBox({ value, onChange, label, isWhole, ...bound }: BoundField<number | string> & Kind) {
  const { numberFormatter, decimalMark } = useLocale();
  // Without the kept text, "1." would be stored as 1 and written out again, losing the mark just
  // typed.
  const [typed, setTyped] = useState<{ text: string; value: typeof value }>();
  return (
    <TextBox
      {...bound}
      aria-label={label}
      inputMode={isWhole ? 'numeric' : 'decimal'}
      {...selectOnFocus(bound.onFocus)}
      isLeftToRight
      className={typeof value === 'number' ? 'font-num' : undefined}
      value={typed && typed.value === value ? typed.text : writeNumber(value, numberFormatter)}
      onChangeText={(text) => {
        const next = readNumber(text, decimalMark);
        setTyped({ text, value: next });
        onChange(next);
      }}
    />
  );
}
