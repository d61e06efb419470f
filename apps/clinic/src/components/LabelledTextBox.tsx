import { Field } from './Field';
import { TextBox, type TextBoxProps } from './TextBox';

type Props = Omit<TextBoxProps, 'isInvalid'> & {
  label: string;
  error?: string;
  helper?: string;
  /** False where nothing can be wrong: no room is kept for a message then. */
  isValidatable?: boolean;
};

/** A text input with a label, for use outside of a form. */
export const LabelledTextBox = ({ label, error, helper, isValidatable, ...box }: Props) => (
  <Field label={label} error={error} helper={helper} isValidatable={isValidatable}>
    {(labelId) => <TextBox aria-labelledby={labelId} aria-label={label} isInvalid={Boolean(error)} {...box} />}
  </Field>
);
