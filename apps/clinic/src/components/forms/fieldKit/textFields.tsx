/*
 * Text inputs bound to a form: a line, an area and a password, along with helpers that other
 * fields use. The props of a field are split between `FormField`, which gets name, label and
 * validation, and the input, which gets the rest. What `FormField` binds is spread after the
 * caller's input props and so wins over them. Formatting exists on the screen alone; the form is
 * handed the typed text, after `parse` where there is one.
 */
import { useState } from 'react';
import { PasswordBox, TextBox, type TextBoxProps } from '#/components/TextBox';
import { validateLength } from '../validators';
import { type BoundField, type FieldProps, FormField } from './FormField';

/**
 * `splitFieldProps` has to name each of these keys. One that it misses ends up in `rest`, and the
 * casts there keep the compiler from noticing.
 */
type Shared = keyof FieldProps<unknown>;
type Props<Values> = FieldProps<Values> & Omit<TextBoxProps, Shared | 'value' | 'onChangeText'>;

/** Splits a field's props into those that all fields have, and the rest, which are its input's. */
export const splitFieldProps = <Given extends { name: string } & { [Name in Shared]?: unknown }>({
  name,
  label,
  isLabelHidden,
  labelComponent,
  isOptional,
  isRequired,
  validate,
  helperText,
  isValidatable,
  readOnly,
  ...rest
}: Given) => ({
  field: {
    name,
    label,
    isLabelHidden,
    labelComponent,
    isOptional,
    isRequired,
    validate,
    helperText,
    isValidatable,
    readOnly,
  } as Pick<Given, Shared>,
  rest: rest as unknown as Omit<Given, Shared>,
});

/**
 * A missing value becomes '', so that the box is given a string from the first render.
 */
const textOf = ({ value, onChange, label, ...bound }: BoundField<string>) => ({
  value: value ?? '',
  onChangeText: onChange,
  'aria-label': label,
  ...bound,
});

export type TextFieldProps<Values> = Props<Values> & {
  /** Turns the typed text into the form's value. */
  parse?: (typed: string) => string;
  /** Formats the text while nobody is typing. */
  putInOrder?: (text: string) => string;
};

const asItIs = (text: string) => text;

type OrderlyProps = BoundField<string> &
  Omit<TextBoxProps, keyof BoundField<string> | 'value' | 'onChangeText'> & { putInOrder: (text: string) => string };

/** Formats a text on blur, not while it is being typed. */
export function OrderlyTextBox({ value, onChange, onBlur, label, putInOrder, ...box }: OrderlyProps) {
  // Turns true at the first change, not on focus. Until then the formatted text stays in the box,
  // so the first edit hands on an edited copy of that text. Formatting during typing would change
  // the text under the cursor.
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
export function TextField<Values>({ parse = asItIs, putInOrder = asItIs, ...props }: TextFieldProps<Values>) {
  // The length is checked first, and the caller's `validate` is asked if that finds nothing. An
  // emptied box hands on '' without calling `parse`.
  const { field, rest } = splitFieldProps(props);
  return (
    <FormField<Values, string> {...field} validate={(text: string) => validateLength(text) ?? field.validate?.(text)}>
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

export const TextAreaField = <Values,>(props: Props<Values>) => <TextField<Values> {...props} multiline />;

export type PasswordFieldProps<Values> = Props<Values> & { allowRevealingPassword?: boolean };

/**
 * Uses `textOf` instead of the orderly box, so a password is neither parsed nor reformatted.
 */
export function PasswordField<Values>({ allowRevealingPassword, ...props }: PasswordFieldProps<Values>) {
  const { field, rest } = splitFieldProps(props);
  return (
    <FormField<Values, string> {...field}>
      {(bound) => <PasswordBox {...rest} {...textOf(bound)} allowRevealingPassword={allowRevealingPassword} />}
    </FormField>
  );
}
