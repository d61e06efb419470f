/*
 * Asks a question with a fixed list of options, as radio buttons below its label. The form field
 * hands its value and handlers down to the radio group, and the chosen option's `value` is what
 * the form stores. Clearing stores null, and is offered only while there is an answer.
 */
import { type BoundField, FormField } from '#/components/forms/fieldKit/FormField';
import { RadioGroup } from '#/components/RadioGroup';
import { Text } from '#/components/Text';
import type { ResponseValues } from '../questionnaire/questionnaireResponse';
import { type ChoiceOption, includeAnswer } from './answerOptions';
import { FieldWithLabel } from './FieldWithLabel';
import type { QuestionProps } from './YesNoField';

type OptionsProps = Pick<BoundField<string>, 'label' | 'value' | 'onChange' | 'isInvalid' | 'isReadOnly'> & {
  options: readonly ChoiceOption[];
};

/** The options as radio buttons, one below the other. */
export const Options = ({ options, value, isReadOnly, ...group }: OptionsProps) => (
  <RadioGroup
    {...group}
    value={value ?? undefined}
    options={options.map((option) => ({
      ...option,
      isDisabled: isReadOnly,
      content: <Text>{option.label}</Text>,
    }))}
  />
);

type Props = QuestionProps & { options: readonly ChoiceOption[] };

/**
 * An answer that is none of the options is added as one more, so it shows as selected instead of
 * leaving every button empty.
 */
export const ChoiceField = ({ options, ...question }: Props) => (
  <FormField<ResponseValues, string> {...question} isLabelHidden>
    {({ value, onChange, label, isInvalid, isReadOnly }) => (
      <FieldWithLabel {...question} onClear={value ? () => onChange(null) : undefined}>
        <Options {...{ label, value, onChange, isInvalid, isReadOnly }} options={includeAnswer(options, value)} />
      </FieldWithLabel>
    )}
  </FormField>
);
