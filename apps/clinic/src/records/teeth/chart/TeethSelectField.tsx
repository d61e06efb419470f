import { type FieldProps, FormField } from '../../../components/forms/fieldKit/FormField';
import { splitFieldProps } from '../../../components/forms/fieldKit/textFields';
import type { ToothId } from '../toothIds';
import { TeethSelect, type TeethSelectProps } from './TeethSelect';

type Props = FieldProps &
  Omit<TeethSelectProps, 'value' | 'onChange' | 'isInvalid'> & {
    /** Called after the form has the teeth. */
    onChoose?: (teeth: ToothId[]) => void;
  };

/** The teeth of a record, in a form. */
export function TeethSelectField({ onChoose, ...props }: Props) {
  const { field, rest } = splitFieldProps(props);
  return (
    <FormField<ToothId[]> {...field}>
      {({ value, onChange, onBlur, isReadOnly, label, isInvalid }) => (
        <TeethSelect
          {...rest}
          value={value}
          onChange={(teeth) => {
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
