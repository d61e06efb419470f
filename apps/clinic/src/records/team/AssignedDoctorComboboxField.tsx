import type { ComponentProps } from 'react';
import { ResponsiveComboboxField } from '../../components/forms/fieldKit/choiceFields';
import type { AssignedDoctorListOptions } from './memberQueries';
import { type DoctorOffer, offeredDoctors } from './offeredDoctors';
import type { AssignedDoctorItem } from './useAssignedDoctorsList';
import { type DoctorPicker, useDoctorPicker } from './useDoctorPicker';

type Props = Omit<ComponentProps<typeof ResponsiveComboboxField>, keyof DoctorPicker> &
  AssignedDoctorListOptions &
  DoctorOffer<AssignedDoctorItem>;

/** The doctor to whom the record is given; the form holds the membership's id. */
export function AssignedDoctorComboboxField({
  label = 'الطبيب',
  placeholder = 'ابحث عن الطبيب',
  searchPlaceholder = placeholder,
  excludeDisabled,
  keepMembershipId,
  excludeMembershipId,
  prioritizedMemberId,
  isOffered,
  ...field
}: Props) {
  const doctors = useDoctorPicker({ excludeDisabled, keepMembershipId });
  return (
    <ResponsiveComboboxField
      {...field}
      {...doctors}
      items={offeredDoctors(doctors.items, { excludeMembershipId, prioritizedMemberId, isOffered })}
      label={label}
      placeholder={placeholder}
      searchPlaceholder={searchPlaceholder}
    />
  );
}
