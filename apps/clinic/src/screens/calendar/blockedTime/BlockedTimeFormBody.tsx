import { type Ref, useEffect } from 'react';
import { useForm } from 'react-final-form';
import { type TextInput, View } from 'react-native';
import { PlainDateFieldISO, PlainDateTimeFieldISO } from '#/components/forms/fieldKit/dateFields';
import { fillIn } from '#/components/forms/fieldKit/fillIn';
import { TextAreaField } from '#/components/forms/fieldKit/textFields';
import { AutoAssignDoctor } from '#/records/appointments/form/assign/AutoAssignDoctor';
import { AssignedDoctorComboboxField } from '#/records/team/AssignedDoctorComboboxField';
import { useAssignedDoctorsList } from '#/records/team/useAssignedDoctorsList';
import type { BlockedTimeFormValues } from './blockedTimeValues';

const MEMBER = 'assigned_organization_member_id';

/** Who can be away: the doctors, and whoever was named before. */
export const useBlockableMembers = (keepMembershipId: string | null) => {
  const listed = { excludeDisabled: true, keepMembershipId };
  const { items: doctors, loadingState } = useAssignedDoctorsList(listed);
  return { listed, doctors, isLoading: loadingState === 'loading' };
};

type MemberProps = {
  members: ReturnType<typeof useBlockableMembers>;
  viewerMembershipId: string | null;
  canSelectMember: boolean;
  readOnly: boolean;
};

/** Whose time it is. A clinic with one doctor has nothing to choose. */
function BlockedMember({ members, viewerMembershipId, canSelectMember, readOnly }: MemberProps) {
  const form = useForm<BlockedTimeFormValues>();
  const { listed, doctors, isLoading } = members;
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
        <AssignedDoctorComboboxField<BlockedTimeFormValues>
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
      <PlainDateFieldISO<BlockedTimeFormValues>
        name="date"
        label="التاريخ"
        isAhead
        readOnly={member.readOnly}
        testID="blocked-time-date"
      />
    ) : (
      // On a phone one below the other, where a date with its time has room.
      <View className="flex-row flex-wrap gap-x-2">
        <View className="min-w-52 flex-1">
          <PlainDateTimeFieldISO<BlockedTimeFormValues>
            name="starts_at"
            label="وقت البدء"
            readOnly={member.readOnly}
            testID="blocked-time-start"
          />
        </View>
        <View className="min-w-52 flex-1">
          <PlainDateTimeFieldISO<BlockedTimeFormValues>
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
      <TextAreaField<BlockedTimeFormValues>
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
