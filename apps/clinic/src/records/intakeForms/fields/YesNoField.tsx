/*
 * Asks a yes-or-no question with two pills, and stores a boolean. The pills know only strings, so
 * the value is converted on its way in and back again on its way out.
 */
import { FormField } from '#/components/forms/fieldKit/FormField';
import { QuickActionPillSegmentedToggle } from '#/components/pills/QuickActionPillSegmentedToggle';
import { isAnswered, type ResponseValues } from '../questionnaire/questionnaireResponse';
import { YES_OR_NO } from './answerOptions';
import { FieldWithLabel } from './FieldWithLabel';

export type QuestionProps = {
  name: string;
  label: string;
  isRequired: boolean;
};

/**
 * Without an answer, `String(value)` is "null" or "undefined", which matches neither pill. A mere
 * truth test for `onClear` would offer no clearing after a no.
 */
export const YesNoField = (question: QuestionProps) => (
  <FormField<ResponseValues, boolean> {...question} isLabelHidden>
    {({ value, onChange, label, isInvalid, isReadOnly }) => (
      <FieldWithLabel {...question} onClear={isAnswered(value) ? () => onChange(null) : undefined}>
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
