import { type ComboBoxFieldProps, ResponsiveComboboxField } from '#/components/forms/fieldKit/choiceFields';
import { withNullOption } from '#/components/pickers/comboboxItem';
import type { AssignedDoctorListOptions } from './memberQueries';
import { type DoctorOffer, offeredDoctors } from './offeredDoctors';
import type { AssignedDoctorItem } from './useAssignedDoctorsList';
import { type DoctorPicker, useDoctorPicker } from './useDoctorPicker';

type Props<Values> = Omit<ComboBoxFieldProps<Values>, keyof DoctorPicker> &
  AssignedDoctorListOptions &
  DoctorOffer<AssignedDoctorItem> & {
    /** Stands first in the list, to take the doctor away again: a narrow field has no room for a button. */
    nullOption?: { textValue: string } | null;
  };

/** The doctor to whom the record is given; the form holds the membership's id. */
export function AssignedDoctorComboboxField<Values>({
  label = 'الطبيب',
  placeholder = 'ابحث عن الطبيب',
  searchPlaceholder = placeholder,
  excludeDisabled,
  keepMembershipId,
  includeAllRoles,
  excludeMembershipId,
  prioritizedMemberId,
  isOffered,
  noteOf,
  nullOption = null,
  ...field
}: Props<Values>) {
  const doctors = useDoctorPicker({ excludeDisabled, keepMembershipId, includeAllRoles });
  const offered = offeredDoctors(doctors.items, { excludeMembershipId, prioritizedMemberId, isOffered, noteOf });
  return (
    <ResponsiveComboboxField<Values>
      {...field}
      {...doctors}
      items={withNullOption({ ...doctors, items: offered }, nullOption)}
      label={label}
      placeholder={placeholder}
      searchPlaceholder={searchPlaceholder}
    />
  );
}
