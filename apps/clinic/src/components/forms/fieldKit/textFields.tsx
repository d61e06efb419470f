import { PasswordBox, TextBox, type TextBoxProps } from '../../TextBox';
import { type BoundField, type FieldProps, FormField } from './FormField';

type Props = FieldProps & Omit<TextBoxProps, keyof FieldProps | 'value' | 'onChangeText'>;

export const splitFieldProps = <Rest extends object>({
  name,
  label,
  isLabelHidden,
  isOptional,
  validate,
  helperText,
  isValidatable,
  readOnly,
  ...rest
}: FieldProps & Rest) => ({
  field: { name, label, isLabelHidden, isOptional, validate, helperText, isValidatable, readOnly },
  rest: rest as unknown as Omit<Rest, keyof FieldProps>,
});

const textOf = ({ value, onChange, label, ...bound }: BoundField<string>) => ({
  value: value ?? '',
  onChangeText: onChange,
  'aria-label': label,
  ...bound,
});

type TextFieldProps = Props & {
  /** What is kept of the typed text. */
  parse?: (typed: string) => string;
};

/** A line of text. */
export function TextField({ parse = (typed) => typed, ...props }: TextFieldProps) {
  const { field, rest } = splitFieldProps(props);
  return (
    <FormField<string> {...field}>
      {(bound) => (
        <TextBox {...rest} {...textOf({ ...bound, onChange: (typed) => bound.onChange(typed && parse(typed)) })} />
      )}
    </FormField>
  );
}

export const TextAreaField = (props: Props) => <TextField {...props} multiline />;

export function PasswordField({ allowRevealingPassword, ...props }: Props & { allowRevealingPassword?: boolean }) {
  const { field, rest } = splitFieldProps(props);
  return (
    <FormField<string> {...field}>
      {(bound) => <PasswordBox {...rest} {...textOf(bound)} allowRevealingPassword={allowRevealingPassword} />}
    </FormField>
  );
}
