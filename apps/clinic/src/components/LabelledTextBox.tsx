import { Field } from './Field';
import { TextBox, type TextBoxProps } from './TextBox';

type Props = Omit<TextBoxProps, 'isInvalid'> & { label: string; error?: string; helper?: string };

/** A labelled line of text outside of a form; with `multiline` a box of it. */
export const LabelledTextBox = ({ label, error, helper, ...box }: Props) => (
  <Field label={label} error={error} helper={helper}>
    {(labelId) => <TextBox aria-labelledby={labelId} aria-label={label} isInvalid={Boolean(error)} {...box} />}
  </Field>
);
