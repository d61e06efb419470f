import { type MultiComboBoxFieldProps, ResponsiveMultiComboboxField } from '#/components/forms/fieldKit/choiceFields';
import { withNullOption } from '#/components/pickers/comboboxItem';
import { useIsTouch } from '#/components/viewport';
import { type DoctorPicker, useDoctorPicker } from './useDoctorPicker';

type Props<Values> = Omit<MultiComboBoxFieldProps<Values>, keyof DoctorPicker> & {
  searchOrPickPlaceholder?: string;
  /** An option for records without a doctor; its id is null. */
  nullOption?: { textValue: string } | null;
};

/** Picks any number of doctors, also former ones. The form holds the ids of their memberships. */
export function AssignedDoctorMultiComboboxField<Values>({
  label = 'الطبيب',
  placeholder = 'اختر طبيبًا أو أكثر',
  searchOrPickPlaceholder = 'اختر طبيبًا أو أكثر أو اكتب للبحث...',
  searchPlaceholder = 'ابحث عن طبيب...',
  isValidatable = false,
  nullOption = null,
  ...field
}: Props<Values>) {
  const isTouch = useIsTouch();
  const doctors = useDoctorPicker();
  return (
    <ResponsiveMultiComboboxField<Values>
      {...field}
      {...doctors}
      items={withNullOption(doctors, nullOption)}
      label={label}
      placeholder={placeholder}
      searchPlaceholder={isTouch ? searchPlaceholder : searchOrPickPlaceholder}
      isValidatable={isValidatable}
    />
  );
}
