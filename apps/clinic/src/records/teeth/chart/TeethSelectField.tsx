/*
 * Connects `TeethSelect` to a form: `FormField` supplies the value and the field's state, and
 * saving in the layer writes the teeth back.
 */
import { type FieldProps, FormField } from '#/components/forms/fieldKit/FormField';
import { splitFieldProps } from '#/components/forms/fieldKit/textFields';
import type { ToothId } from '../toothIds';
import { TeethSelect, type TeethSelectProps } from './TeethSelect';

type Props<Values> = FieldProps<Values> &
  Omit<TeethSelectProps, 'value' | 'onChange' | 'isInvalid'> & {
    /** Called after the form's value has changed. */
    onChoose?: (teeth: ToothId[]) => void;
  };

/** The form field for a record's teeth. */
export function TeethSelectField<Values>({ onChoose, ...props }: Props<Values>) {
  const { field, rest } = splitFieldProps(props);
  return (
    <FormField<Values, ToothId[]> {...field}>
      {({ value, onChange, onBlur, isReadOnly, label, isInvalid }) => (
        <TeethSelect
          {...rest}
          value={value}
          onChange={(teeth) => {
            // The value changes first, so that whatever the blur or `onChoose` sets off comes
            // after the change. All three run only on saving; cancelling doesn't mark a blur.
            onChange(teeth);
            onBlur();
            onChoose?.(teeth);
          }}
          readOnly={isReadOnly}
          label={label || undefined}
          isInvalid={isInvalid}
        />
      )}
    </FormField>
  );
}
