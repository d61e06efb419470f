import { useState } from 'react';
import { type BoundField, FormField } from '#/components/forms/fieldKit/FormField';
import { TextBox } from '#/components/TextBox';
import { useIsTouch } from '#/components/viewport';
import type { ResponseValues } from '../questionnaire/questionnaireResponse';
import { type ChoiceOption, OTHER } from './answerOptions';
import { Options } from './ChoiceField';
import { FieldWithLabel } from './FieldWithLabel';

type Props = {
  fieldName: string;
  label: string;
  options: readonly ChoiceOption[];
  isRequired: boolean;
};

/** Options, and a text field for an answer that is none of them. */
export const OpenChoiceField = ({ fieldName, label, options, isRequired }: Props) => (
  <FormField<ResponseValues, string> name={fieldName} label={label} isRequired={isRequired} isLabelHidden>
    {(bound) => <OpenChoice {...bound} options={options} isRequired={isRequired} />}
  </FormField>
);

function OpenChoice({
  value: answer,
  options,
  isRequired,
  onChange,
  onFocus,
  onBlur,
  ...shared
}: BoundField<string> & Omit<Props, 'fieldName'>) {
  const isTouch = useIsTouch();
  const value = answer ?? '';
  const modeOf = (text: string) => ({ text, isOther: text !== '' && options.every((option) => option.value !== text) });
  const [mode, setMode] = useState(() => modeOf(value));
  // While typing, the text may equal an option for a moment. So only a value that wasn't set here changes the mode.
  if (mode.text !== value) setMode(modeOf(value));
  const answerWith = (text: string, isOther: boolean) => {
    setMode({ text, isOther });
    onChange(text);
  };
  return (
    <FieldWithLabel
      label={shared.label}
      isRequired={isRequired}
      onClear={value || mode.isOther ? () => answerWith('', false) : undefined}
    >
      <Options
        {...shared}
        value={mode.isOther ? OTHER.value : value}
        options={[...options, OTHER]}
        onChange={(chosen) => (chosen === OTHER.value ? answerWith('', true) : answerWith(chosen ?? '', false))}
      />
      {mode.isOther && (
        <TextBox
          {...{ value, onFocus, onBlur }}
          // Not with a keyboard: whoever moves through the options by arrow keys may only be passing this one.
          autoFocus={isTouch && value === ''}
          isInvalid={shared.isInvalid}
          isReadOnly={shared.isReadOnly}
          aria-label={`${shared.label}: ${OTHER.label}`}
          placeholder="أدخل إجابتك"
          onChangeText={(text) => answerWith(text, true)}
        />
      )}
    </FieldWithLabel>
  );
}
