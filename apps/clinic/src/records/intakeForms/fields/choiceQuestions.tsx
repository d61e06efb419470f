/*
 * Offers yes-or-no and choice questions whose requirement is checked by the field itself.
 * `questionField` turns the props of a question into those of the form field, whose value and
 * handlers then go to the pills or the radio buttons. An optional answer is cleared by storing
 * null, while a required one can only be exchanged for another.
 */
import { FormField } from '../../../components/forms/fieldKit/FormField';
import { required } from '../../../components/forms/validators';
import { QuickActionPillSegmentedToggle } from '../../../components/pills/QuickActionPillSegmentedToggle';
import { RadioGroup } from '../../../components/RadioGroup';
import { Text } from '../../../components/Text';
import type { ResponseValues } from '../questionnaire/questionnaireResponse';
import type { ChoiceOption } from './answerOptions';
import { FieldWithLabel } from './FieldWithLabel';

/**
 * Strings, because the pills compare their value as text; `YesNoField` converts from and to
 * booleans.
 */
export const YES_OR_NO = [
  { value: 'true', label: 'نعم' },
  { value: 'false', label: 'لا' },
] as const;

export type QuestionProps = {
  fieldName: string;
  label: string;
  isRequired: boolean;
};

/**
 * An optional question gets no validator, so leaving it empty is no error.
 */
export const questionField = ({ fieldName, label, isRequired }: QuestionProps) => ({
  name: fieldName,
  label,
  isRequired,
  validate: isRequired ? required : undefined,
});

/**
 * Compares with null and undefined, since false is an answer too and an optional no must be
 * clearable. Without an answer the pills get "null" or "undefined", and neither is selected.
 */
export const YesNoField = (question: QuestionProps) => (
  <FormField<ResponseValues, boolean> {...questionField(question)} isLabelHidden>
    {({ value, onChange, label, isInvalid, isReadOnly }) => (
      <FieldWithLabel
        label={label}
        isRequired={question.isRequired}
        onClear={question.isRequired || value === null || value === undefined ? undefined : () => onChange(null)}
      >
        <QuickActionPillSegmentedToggle
          size="md"
          isWide
          accessibilityLabel={label}
          options={YES_OR_NO}
          value={String(value)}
          onChange={(chosen) => onChange(chosen === 'true')}
          isInvalid={isInvalid}
          isDisabled={isReadOnly}
        />
      </FieldWithLabel>
    )}
  </FormField>
);

/**
 * `value` is never null here: `ChoiceField` turns the null of a cleared answer into undefined
 * first.
 */
type OptionsProps = {
  label: string;
  value: string | undefined;
  options: readonly ChoiceOption[];
  onChange: (value: string) => void;
  isInvalid: boolean;
  isReadOnly: boolean;
};

/**
 * `isReadOnly` is taken out of the props that go to the group, and takes effect by disabling each
 * option.
 */
export const Options = ({ options, isReadOnly, ...group }: OptionsProps) => (
  <RadioGroup
    {...group}
    options={options.map(({ value, label }) => ({
      value,
      label,
      isDisabled: isReadOnly,
      content: <Text>{label}</Text>,
    }))}
  />
);

/**
 * An empty text counts as no answer, just like null, so there is nothing to clear then.
 */
export const ChoiceField = ({ options, ...question }: QuestionProps & { options: readonly ChoiceOption[] }) => (
  <FormField<ResponseValues, string> {...questionField(question)} isLabelHidden>
    {({ value, onChange, label, isInvalid, isReadOnly }) => (
      <FieldWithLabel
        label={label}
        isRequired={question.isRequired}
        onClear={question.isRequired || !value ? undefined : () => onChange(null)}
      >
        <Options {...{ label, options, onChange, isInvalid, isReadOnly }} value={value ?? undefined} />
      </FieldWithLabel>
    )}
  </FormField>
);
