import { type ComboBoxFieldProps, ResponsiveComboboxField } from '#/components/forms/fieldKit/choiceFields';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { withNullOption } from '#/components/pickers/comboboxItem';
import { type ChairPicker, useChairPicker } from './useChairPicker';

type Props<Values> = Omit<ComboBoxFieldProps<Values>, keyof ChairPicker | 'clearable'> & {
  includeArchived?: boolean;
};

const NO_CHAIR = { textValue: 'دون كرسي' };

/**
 * Chooses a chair; the form holds its id. Often too narrow for a button that clears it: its list has an entry for that.
 */
export function ChairComboboxField<Values>({
  label = 'الكرسي',
  placeholder = 'اختر الكرسي',
  isValidatable = false,
  includeArchived,
  ...field
}: Props<Values>) {
  const chairs = useChairPicker({ includeArchived });
  const isChosen = Boolean(useFormValue(field.name));
  return (
    <ResponsiveComboboxField<Values>
      {...field}
      {...chairs}
      items={withNullOption(chairs, isChosen && NO_CHAIR)}
      clearable={false}
      label={label}
      placeholder={placeholder}
      isValidatable={isValidatable}
    />
  );
}
