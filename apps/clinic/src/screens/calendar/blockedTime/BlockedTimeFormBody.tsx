import { type Ref, useEffect } from 'react';
import { useForm, useFormState } from 'react-final-form';
import { type TextInput, View } from 'react-native';
import { PlainDateFieldISO, PlainDateTimeFieldISO } from '../../../components/forms/fieldKit/dateFields';
import { fillIn } from '../../../components/forms/fieldKit/fillIn';
import { TextAreaField } from '../../../components/forms/fieldKit/textFields';
import { AutoAssignDoctor } from '../../../records/appointments/form/assign/AutoAssignDoctor';
import { AssignedDoctorComboboxField } from '../../../records/team/AssignedDoctorComboboxField';
import { useAssignedDoctorsList } from '../../../records/team/useAssignedDoctorsList';

const MEMBER = 'assigned_organization_member_id';

type MemberProps = { viewerMembershipId: string | null; canSelectMember: boolean; readOnly: boolean };

/** Whose time it is. A clinic with one doctor has nothing to choose. */
function BlockedMember({ viewerMembershipId, canSelectMember, readOnly }: MemberProps) {
  const form = useForm();
  const { initialValues } = useFormState({ subscription: { initialValues: true } });
  const listed = { excludeDisabled: true, keepMembershipId: initialValues?.[MEMBER] };
  const { items: doctors, loadingState } = useAssignedDoctorsList(listed);
  const isLoading = loadingState === 'loading';
  const only = !isLoading && doctors.length === 1 ? doctors[0]?.id : undefined;
  useEffect(() => {
    if (canSelectMember && only && form.getState().values[MEMBER] !== only) fillIn(form, { [MEMBER]: only });
  }, [form, canSelectMember, only]);
  return (
    <>
      <AutoAssignDoctor
        doctors={doctors}
        isLoadingDoctors={isLoading}
        viewerMemberId={viewerMembershipId}
        canAssignOthers={canSelectMember}
      />
      {canSelectMember && !only && (
        <AssignedDoctorComboboxField
          {...listed}
          name={MEMBER}
          isOptional
          placeholder="العيادة مغلقة بالكامل - أو اختر طبيبًا"
          searchPlaceholder="ابحث عن الطبيب"
          prioritizedMemberId={viewerMembershipId}
          isValidatable={false}
          readOnly={readOnly}
          testID="blocked-time-member"
        />
      )}
    </>
  );
}

type Props = MemberProps & { isAllDay: boolean; initialFocusRef: Ref<TextInput> };

/** The fields of time without appointments. */
export const BlockedTimeFormBody = ({ isAllDay, initialFocusRef, ...member }: Props) => (
  <>
    {isAllDay ? (
      <PlainDateFieldISO name="date" label="التاريخ" isAhead readOnly={member.readOnly} testID="blocked-time-date" />
    ) : (
      // On a phone one below the other, where a date with its time has room.
      <View className="flex-row flex-wrap gap-x-2">
        <View className="min-w-52 flex-1">
          <PlainDateTimeFieldISO
            name="starts_at"
            label="وقت البدء"
            readOnly={member.readOnly}
            testID="blocked-time-start"
          />
        </View>
        <View className="min-w-52 flex-1">
          <PlainDateTimeFieldISO
            name="ends_at"
            label="وقت الانتهاء"
            readOnly={member.readOnly}
            testID="blocked-time-end"
          />
        </View>
      </View>
    )}
    <View className="gap-4">
      <BlockedMember {...member} />
      <TextAreaField
        ref={initialFocusRef}
        name="reason"
        label="السبب"
        isOptional
        placeholder="سبب عدم التوفر"
        isValidatable={false}
        readOnly={member.readOnly}
        testID="blocked-time-reason"
      />
    </View>
  </>
);
