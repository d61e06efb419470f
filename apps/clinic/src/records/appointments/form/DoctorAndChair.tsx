/*
 * Draws the fields for the doctor and the chair, leaves out those with nothing to choose, and
 * passes the focus `ref` on to whatever comes first. The member's rights and the loaded lists
 * decide which of the two fields appear. The `ref` goes to the doctor, else to the chair, else
 * through `children` to the next fields. While it is unknown whether there are chairs, it may be
 * held back from all of them. The automatic assignments work beside the fields, on the same list
 * of doctors.
 */
import type { ReactNode, Ref } from 'react';
import { type TextInput, View } from 'react-native';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { Text } from '#/components/Text';
import { useIsPainted } from '#/components/useIsPainted';
import { ChairComboboxField } from '#/records/schedules/chairs/ChairComboboxField';
import { useChairsList } from '#/records/schedules/chairs/useChairsList';
import { AssignedDoctorComboboxField } from '#/records/team/AssignedDoctorComboboxField';
import { offeredDoctors } from '#/records/team/offeredDoctors';
import { useAssignedDoctorsList } from '#/records/team/useAssignedDoctorsList';
import type { AppointmentFormValues } from './appointmentValues';
import { AutoAssignChair } from './assign/AutoAssignChair';
import { AutoAssignDoctor } from './assign/AutoAssignDoctor';
import { shouldShowAssignedDoctorField } from './assign/assignedDoctor';
import type { AppointmentFormRights } from './useAppointmentFormRights';
import { useDoctorNotes } from './useDoctorNotes';

/**
 * `stored` is the appointment as it was saved, while the current choice is read from the form
 * itself.
 */
type Props = {
  /** The first field that is shown, here or in what follows. */
  ref?: Ref<TextInput>;
  stored: AppointmentFormValues;
  rights: AppointmentFormRights;
  isReadOnly: boolean;
  /** Draws the next fields, with the `ref` if it is still free. */
  children: (ref?: Ref<TextInput>) => ReactNode;
};

/** Who treats the patient, and on which chair. A clinic without chairs is asked for none. */
export function DoctorAndChair({ ref, stored, rights, isReadOnly, children }: Props) {
  const { viewerMemberId, canAssignOthers, canSaveFor } = rights;
  // A stored appointment keeps its doctor in the list even if that member has been disabled, or
  // the field could not name them. The same options go to the list here and to the field below, so
  // that both work with the same doctors.
  const listed = { excludeDisabled: true, keepMembershipId: stored.id ? stored.assigned_organization_member_id : null };
  const isOffered = ({ id }: { id: string }) => canSaveFor(id);
  const { items, loadingState } = useAssignedDoctorsList(listed);
  const doctors = offeredDoctors(items, { isOffered });
  const isLoadingDoctors = loadingState === 'loading';
  // While the list loads, it counts as one doctor, since its real length would say nothing yet. A
  // form that is only read shows the field in any case.
  const isDoctorShown =
    isReadOnly || shouldShowAssignedDoctorField(canAssignOthers, isLoadingDoctors ? 1 : doctors.length);

  const doctorId = useFormValue<string>('assigned_organization_member_id');
  // Leaving the visit without a doctor is offered as a choice only if one is set now and the
  // member may save for nobody.
  const hasDoctor = Boolean(doctorId);
  // Looks at the doctor chosen now, not at the stored one, so the note goes as soon as somebody
  // else is picked.
  const hasLeft = items.some(({ id, disabled_at }) => id === doctorId && disabled_at);
  const hasChair = Boolean(useFormValue('assigned_chair_id'));
  const chairs = useChairsList();
  const isLoadingChairs = chairs.loadingState === 'loading';
  // A chair that is already set keeps its field even if the list is empty. Without a doctor's
  // field, the `ref` waits while the chairs load: if two are found, the chair's field gets it; if
  // none, this turns false and `children` receives it.
  const isChairShown = hasChair || isLoadingChairs || chairs.items.length > 0;
  /** The chair's field may go, and the focus with it. */
  const isFirstUnknown = Boolean(ref) && !isDoctorShown && isLoadingChairs;
  const isPainted = useIsPainted();
  const noteOf = useDoctorNotes();

  return (
    <>
      {(isDoctorShown || isChairShown) && (
        <View className="flex-row gap-2">
          {isDoctorShown && (
            <View className="min-w-0 flex-4">
              <AssignedDoctorComboboxField<AppointmentFormValues>
                {...listed}
                ref={ref}
                name="assigned_organization_member_id"
                placeholder="اختيار"
                searchPlaceholder="ابحث عن الطبيب"
                isOptional={canSaveFor(null)}
                isOffered={isOffered}
                noteOf={noteOf}
                clearable={false}
                nullOption={hasDoctor && canSaveFor(null) ? { textValue: 'دون طبيب' } : null}
                isValidatable={false}
                readOnly={isReadOnly}
                testID="appointment-doctor"
              />
            </View>
          )}
          {isChairShown && (
            <View className="min-w-0 flex-3">
              <ChairComboboxField<AppointmentFormValues>
                ref={isDoctorShown || isFirstUnknown ? undefined : ref}
                name="assigned_chair_id"
                isOptional
                placeholder="اختيار"
                searchPlaceholder="البحث عن كرسي"
                readOnly={isReadOnly}
                testID="appointment-chair"
              />
            </View>
          )}
          {/* The layer gives the focus to the first field once nothing in it is busy. */}
          {isFirstUnknown && <View aria-busy className="absolute" />}
        </View>
      )}
      {hasLeft && !isReadOnly && (
        <Text className="text-sm text-warning-800">غادر هذا الطبيب العيادة. اختر من يتولّى الموعد عنه.</Text>
      )}
      {isPainted && !isReadOnly && (
        <>
          <AutoAssignDoctor {...{ doctors, isLoadingDoctors, viewerMemberId, canAssignOthers }} />
          <AutoAssignChair />
        </>
      )}
      {children(isDoctorShown || isChairShown ? undefined : ref)}
    </>
  );
}
