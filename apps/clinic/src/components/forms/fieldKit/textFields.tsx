import { useState } from 'react';
import { PasswordBox, TextBox, type TextBoxProps } from '../../TextBox';
import { validateLength } from '../validators';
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
  /** How the text is written while nobody types. */
  putInOrder?: (text: string) => string;
};

const asItIs = (text: string) => text;

type OrderlyProps = BoundField<string> &
  Omit<TextBoxProps, keyof BoundField<string> | 'value' | 'onChangeText'> & { putInOrder: (text: string) => string };

/** Puts a text in order when its field is left, not while it is being typed. */
export function OrderlyTextBox({ value, onChange, onBlur, label, putInOrder, ...box }: OrderlyProps) {
  const [isTyping, setIsTyping] = useState(false);
  const text = value ?? '';
  return (
    <TextBox
      {...box}
      aria-label={label}
      value={isTyping ? text : putInOrder(text)}
      onChangeText={(typed) => {
        setIsTyping(true);
        onChange(typed);
      }}
      onBlur={() => {
        setIsTyping(false);
        onBlur();
      }}
    />
  );
}

/** A line of text. */
export function TextField({ parse = asItIs, putInOrder = asItIs, ...props }: TextFieldProps) {
  const { field, rest } = splitFieldProps(props);
  return (
    <FormField<string> {...field} validate={(text: string) => validateLength(text) ?? field.validate?.(text)}>
      {(bound) => (
        <OrderlyTextBox
          {...rest}
          {...bound}
          onChange={(typed) => bound.onChange(typed && parse(typed))}
          putInOrder={putInOrder}
        />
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
