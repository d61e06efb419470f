/*
 * Joins the chair picker's items, search and rendering to a form field that takes several choices.
 * The picker's props are left out of the accepted ones and spread after the caller's, so the
 * picker's win. Labels and placeholders can be replaced by the caller.
 */
import { type MultiComboBoxFieldProps, ResponsiveMultiComboboxField } from '#/components/forms/fieldKit/choiceFields';
import { withNullOption } from '#/components/pickers/comboboxItem';
import { useIsTouch } from '#/components/viewport';
import { type ChairPicker, useChairPicker } from './useChairPicker';

type Props<Values> = Omit<MultiComboBoxFieldProps<Values>, keyof ChairPicker> & {
  searchOrPickPlaceholder?: string;
  includeArchived?: boolean;
  /** An entry for what has no chair. It adds null to the chosen ids. */
  nullOption?: { textValue: string } | null;
};

/** Any number of chairs; the form holds their ids. */
export function ChairMultiComboboxField<Values>({
  label = 'الكرسي',
  placeholder = 'اختر كرسيًا أو أكثر',
  searchOrPickPlaceholder = 'اختر كرسيًا أو أكثر أو اكتب للبحث...',
  searchPlaceholder = 'ابحث عن كرسي...',
  isValidatable = false,
  includeArchived,
  nullOption = null,
  ...field
}: Props<Values>) {
  const isTouch = useIsTouch();
  const chairs = useChairPicker({ includeArchived });
  // The items must follow the spread of the picker's props, which hold a plain list under the same
  // name: put earlier, the entry for no chair would be lost.
  return (
    <ResponsiveMultiComboboxField<Values>
      {...field}
      {...chairs}
      items={withNullOption(chairs, nullOption)}
      label={label}
      placeholder={placeholder}
      searchPlaceholder={isTouch ? searchPlaceholder : searchOrPickPlaceholder}
      isValidatable={isValidatable}
    />
  );
}
