/*
 * Binds the pickers of dates and times to named values of a form, converting between what the form
 * stores and what a picker shows. Each exported field hands a picker and a pair of conversions to
 * one generic component. A stored value goes to the picker through `format`, and a choice comes
 * back through `parse`. Typed text that the picker can't read takes another way: it is put into
 * the form as a marker object, which fails validation until a readable value replaces it. The
 * caller's props are spread last, so they may replace either conversion.
 */
import type { ComponentType } from 'react';
import {
  PlainDatePicker,
  PlainDateTimePicker,
  PlainTimePicker,
  UNREADABLE_DATE_ERROR,
} from '#/components/dates/pickers';
import {
  dateAtCurrentLocalTimeToPlainDate,
  isoToPlainDateTime,
  isoToPlainTime,
  type PlainDate,
  type PlainDateTime,
  type PlainTime,
  parseTypedDate,
  plainDateTimeToISO,
  plainDateToDateAtCurrentLocalTime,
  plainTimeToISO,
} from '#/utils/plainDates';
import { REQUIRED_ERROR } from '../validators';
import { type FieldProps, FormField } from './FormField';
import { splitFieldProps } from './textFields';

type Wording = {
  /** What an emptied field says, where its message stands apart from it. */
  requiredError?: string;
};

/** Converts a form's value into a picker's, and back. */
type Conversion<Stored, Value> = {
  /**
   * Takes undefined as well as null, since a form may not have any value of that name yet.
   */
  format: (stored: Stored | null | undefined) => Value | null;
  parse: (value: Value | null) => Stored | null;
};

type PickerProps<Value> = {
  label?: string;
  value: Value | null;
  onChange: (value: Value | null) => void;
  onUnreadable: (typed: string) => void;
  onFocus: () => void;
  onBlur: () => void;
  isInvalid?: boolean;
  isReadOnly?: boolean;
};
/**
 * What the binding hands to a picker itself. These names are taken out of the picker's own props,
 * so that a caller can't pass a second `value` or `onChange` past the form.
 */
type Own = keyof PickerProps<unknown>;
export type DateFieldProps<Values, Picker, Stored, Value> = FieldProps<Values> &
  Partial<Conversion<Stored, Value>> &
  Wording &
  (Picker extends (props: infer Given) => unknown ? Omit<Given, Own> : never);

/** The form's value while a typed date doesn't exist: it is invalid, so that nothing else is saved in its place. */
class Unreadable {
  constructor(private readonly typed: string) {}
  /**
   * Blanks alone count as empty, so they get the message of a missing value and not the one of an
   * unreadable date.
   */
  get isEmpty() {
    return this.typed.trim() === '';
  }
  toString() {
    return this.typed;
  }
}

/** Binds a picker of dates or times to a named value of the form. */
export function BoundPicker<Values, Stored, Value>({
  picker: Picker,
  format,
  parse,
  requiredError = REQUIRED_ERROR,
  ...props
}: FieldProps<Values> & Conversion<Stored, Value> & Wording & { picker: ComponentType<never> }) {
  const { field, rest } = splitFieldProps(props);
  // `ComponentType<never>` lets pickers with different props be passed in. After this cast,
  // TypeScript no longer checks that the given picker really takes `Value`.
  const Any = Picker as ComponentType<PickerProps<Value>>;
  // The field's own `validate` is never called with the marker, so it only has to know stored
  // values. "29/2/2023" gives the unreadable error, and "  " gives `requiredError`.
  const validate: FieldProps<Values>['validate'] = (value) => {
    if (!(value instanceof Unreadable)) return field.validate?.(value);
    return value.isEmpty ? requiredError : UNREADABLE_DATE_ERROR;
  };
  // The order of the props matters: those of the binding come after the caller's `rest` and win.
  // While the marker is stored, the picker gets null, and any falsy stored value also reaches
  // `format` as null.
  return (
    <FormField<Values, Stored | Unreadable> {...field} validate={validate}>
      {({ value, onChange, label, ...bound }) => (
        <Any
          {...rest}
          {...bound}
          label={label || undefined}
          value={value instanceof Unreadable ? null : format(value || null)}
          onChange={(chosen) => onChange(parse(chosen))}
          onUnreadable={(typed) => onChange(new Unreadable(typed))}
        />
      )}
    </FormField>
  );
}

/**
 * For forms that hold the picker's own type: nothing is converted, but an undefined value becomes
 * null, which is how a picker is told that there is none.
 */
const asItIs = {
  format: <Value,>(value: Value | null | undefined) => value ?? null,
  parse: <Value,>(value: Value) => value,
};

type DateProps<Values, Stored> = DateFieldProps<Values, typeof PlainDatePicker, Stored, PlainDate>;
type DateTimeProps<Values, Stored> = DateFieldProps<Values, typeof PlainDateTimePicker, Stored, PlainDateTime>;
export type TimeFieldProps<Values, Stored> = DateFieldProps<Values, typeof PlainTimePicker, Stored, PlainTime>;

export const PlainDateField = <Values,>(props: DateProps<Values, PlainDate>) => (
  <BoundPicker<Values, PlainDate, PlainDate> picker={PlainDatePicker} {...asItIs} {...props} />
);
export const PlainDateTimeField = <Values,>(props: DateTimeProps<Values, PlainDateTime>) => (
  <BoundPicker<Values, PlainDateTime, PlainDateTime> picker={PlainDateTimePicker} {...asItIs} {...props} />
);
export const PlainTimeField = <Values,>(props: TimeFieldProps<Values, PlainTime>) => (
  <BoundPicker<Values, PlainTime, PlainTime> picker={PlainTimePicker} {...asItIs} {...props} />
);

// The same pickers for forms whose values are ISO strings.
export const PlainDateFieldISO = <Values,>(props: DateProps<Values, string>) => (
  <BoundPicker<Values, string, PlainDate>
    picker={PlainDatePicker}
    format={dateAtCurrentLocalTimeToPlainDate}
    parse={plainDateToDateAtCurrentLocalTime}
    {...props}
  />
);
/**
 * An emptied picker gives null, which is stored as it is, without a call of `plainDateTimeToISO`.
 */
export const PlainDateTimeFieldISO = <Values,>(props: DateTimeProps<Values, string>) => (
  <BoundPicker<Values, string, PlainDateTime>
    picker={PlainDateTimePicker}
    format={isoToPlainDateTime}
    parse={(value) => value && plainDateTimeToISO(value)}
    {...props}
  />
);
export const PlainTimeFieldISO = <Values,>(props: TimeFieldProps<Values, string>) => (
  <BoundPicker<Values, string, PlainTime>
    picker={PlainTimePicker}
    format={isoToPlainTime}
    parse={plainTimeToISO}
    {...props}
  />
);

/** A date that is stored as its own text, "1990-03-05", and is the same day everywhere: a birth date. */
export const PlainDateTextField = <Values,>(props: DateProps<Values, string>) => (
  <BoundPicker<Values, string, PlainDate>
    picker={PlainDatePicker}
    format={(text) => (text ? parseTypedDate(text.slice(0, 10)) : null)}
    parse={(date) => date?.toString() ?? null}
    {...props}
  />
);
