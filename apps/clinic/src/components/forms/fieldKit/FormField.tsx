import { type ComponentType, type ReactNode, useState } from 'react';
import { Field, type FieldLabelContent, type FieldLabelProps } from '#/components/Field';
import { isSameContent } from '#/utils/isSameContent';
import { type AsyncValidator, isBlank } from '../validators';
import type { FieldName } from './fieldName';
import { dueErrorOf } from './useFieldErrors';
import { useKeptField } from './useKeptField';

export type FieldProps<Values> = {
  name: FieldName<Values>;
  /** Shown above the input; with `isLabelHidden`, only screen readers tell it. */
  label?: FieldLabelContent;
  isLabelHidden?: boolean;
  labelComponent?: ComponentType<FieldLabelProps>;
  /** Marks the label as optional. */
  isOptional?: boolean;
  /** Marks the label as required, where most fields are optional. Screen readers learn that from `validate` anyway. */
  isRequired?: boolean;
  // biome-ignore lint/suspicious/noExplicitAny: the field decides what its value is
  validate?: AsyncValidator<any>;
  helperText?: ReactNode;
  isValidatable?: boolean;
  readOnly?: boolean;
};

export type BoundField<Value> = {
  value: Value | null | undefined;
  onChange: (value: Value | null) => void;
  onBlur: () => void;
  onFocus: () => void;
  isInvalid: boolean;
  isReadOnly: boolean;
  label: string;
};

type Props<Values, Value> = FieldProps<Values> & {
  children: (bound: BoundField<Value>) => ReactNode;
};

/**
 * Binds any input to a named value of the form, with its label above and its message below. Like every field of the kit
 * it has the type of the form's values as its parameter, and takes only their names: under any other, what is typed
 * would never be stored.
 *
 *     <FormField<PatientFormValues, string> name="gender" label="الجنس">{({ value, onChange }) => …}</FormField>
 */
export function FormField<Values, Value>({
  name,
  label = '',
  isLabelHidden = false,
  labelComponent,
  isOptional,
  isRequired,
  validate,
  helperText,
  isValidatable,
  readOnly = false,
  children,
}: Props<Values, Value>) {
  const { input, meta } = useKeptField<Values, Value>(name, {
    validate: validate && ((value) => validate(value)),
    // Values stay as they are: final-form would otherwise turn an emptied text into undefined, which writers ignore.
    parse: (value) => value,
    format: (value) => value,
    allowNull: true,
    // A text that was typed and taken away again is no change.
    isEqual: (one, other) => (isBlank(one) && isBlank(other)) || isSameContent(one, other),
  });
  const [isNeeded] = useState(() => isRequired || (!isOptional && typeof validate?.(undefined) === 'string'));
  // From the field's own state, not the form's, so that typing into one field doesn't render the others.
  const error = dueErrorOf(meta);
  return (
    <Field
      label={isLabelHidden ? undefined : label}
      labelComponent={labelComponent}
      isOptional={isOptional}
      isRequired={isRequired}
      isNeeded={isNeeded}
      error={error}
      helper={helperText}
      isValidatable={isValidatable}
    >
      {() =>
        children({
          value: input.value,
          onChange: input.onChange,
          onBlur: () => input.onBlur(),
          onFocus: () => input.onFocus(),
          isInvalid: error !== undefined,
          isReadOnly: readOnly || meta.submitting === true,
          label: typeof label === 'string' ? label : label.text,
        })
      }
    </Field>
  );
}
