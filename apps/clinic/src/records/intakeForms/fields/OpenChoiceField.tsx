import { useState } from 'react';
import { type BoundField, FormField } from '../../../components/forms/fieldKit/FormField';
import { TextBox } from '../../../components/TextBox';
import type { ResponseValues } from '../questionnaire/questionnaireResponse';
import type { ChoiceOption } from './answerOptions';
import { Options, type QuestionProps, questionField } from './choiceQuestions';
import { FieldWithLabel } from './FieldWithLabel';

/** Never stored: what is typed below it is the answer. */
const OTHER = { value: '__other__', label: 'أخرى' };

type Props = QuestionProps & { options: readonly ChoiceOption[] };

/** Options, and a line for an answer that is none of them. */
export const OpenChoiceField = ({ options, ...question }: Props) => (
  <FormField<ResponseValues, string> {...questionField(question)} isLabelHidden>
    {(bound) => <OpenChoice {...bound} options={options} isRequired={question.isRequired} />}
  </FormField>
);

function OpenChoice({
  value: answer,
  options,
  isRequired,
  onChange,
  ...bound
}: BoundField<string> & Omit<Props, 'fieldName'>) {
  const value = answer ?? '';
  const modeOf = (text: string) => ({ text, isOther: text !== '' && options.every((option) => option.value !== text) });
  const [mode, setMode] = useState(() => modeOf(value));
  // Typed text may pass through an option's; only an answer that comes from elsewhere decides anew.
  if (mode.text !== value) setMode(modeOf(value));
  const answerWith = (text: string, isOther: boolean) => {
    setMode({ text, isOther });
    onChange(text);
  };
  const { label, isInvalid, isReadOnly, onFocus, onBlur } = bound;
  const { isOther } = mode;
  return (
    <FieldWithLabel
      label={label}
      isRequired={isRequired}
      onClear={isRequired || !(value || isOther) ? undefined : () => answerWith('', false)}
    >
      <Options
        {...{ label, isInvalid, isReadOnly }}
        value={isOther ? OTHER.value : value}
        options={[...options, OTHER]}
        onChange={(chosen) => (chosen === OTHER.value ? answerWith('', true) : answerWith(chosen, false))}
      />
      {isOther && (
        <TextBox
          {...{ isInvalid, isReadOnly, onFocus, onBlur, value }}
          aria-label={`${label}: ${OTHER.label}`}
          placeholder="أدخل إجابتك"
          onChangeText={(text) => answerWith(text, true)}
        />
      )}
    </FieldWithLabel>
  );
}
