import { type ComboBoxFieldProps, ResponsiveComboboxField } from '#/components/forms/fieldKit/choiceFields';
import { withNullOption } from '#/components/pickers/comboboxItem';
import type { AssignedDoctorListOptions } from './memberQueries';
import { type DoctorOffer, offeredDoctors } from './offeredDoctors';
import type { AssignedDoctorItem } from './useAssignedDoctorsList';
import { type DoctorPicker, useDoctorPicker } from './useDoctorPicker';

type Props<Values> = Omit<ComboBoxFieldProps<Values>, keyof DoctorPicker> &
  AssignedDoctorListOptions &
  DoctorOffer<AssignedDoctorItem> & {
    /** The first option, which removes the doctor. Narrow fields have no room for a clear button. */
    nullOption?: { textValue: string } | null;
  };

/** Picks the doctor to whom a record is assigned. The form holds the id of the membership. */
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
