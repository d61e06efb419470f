import type { ComponentProps } from 'react';
import { ResponsiveComboboxField } from '../../../components/forms/fieldKit/choiceFields';
import { useFormValue } from '../../../components/forms/fieldKit/useFormValue';
import { type ChairPicker, useChairPicker } from './useChairPicker';

type Props = Omit<ComponentProps<typeof ResponsiveComboboxField>, keyof ChairPicker | 'clearable'> & {
  includeArchived?: boolean;
};

const NO_CHAIR = { key: null, textValue: 'دون كرسي' };

/** One chair, in its colour; the form holds its id. It stands in narrow places: its list has the entry for none. */
export function ChairComboboxField({
  label = 'الكرسي',
  placeholder = 'اختر الكرسي',
  isValidatable = false,
  includeArchived,
  ...field
}: Props) {
  const chairs = useChairPicker({ includeArchived });
  const isChosen = Boolean(useFormValue(field.name));
  return (
    <ResponsiveComboboxField
      {...field}
      {...chairs}
      items={isChosen && !chairs.inputValue ? [NO_CHAIR, ...chairs.items] : chairs.items}
      clearable={false}
      label={label}
      placeholder={placeholder}
      isValidatable={isValidatable}
    />
  );
}
