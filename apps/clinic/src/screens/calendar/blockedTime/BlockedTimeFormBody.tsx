/*
 * Lays out the fields of a blocked time inside a form that the caller provides, and keeps two
 * values in step with others. `EndFollowsStart` shows nothing but shifts `ends_at` whenever
 * `starts_at` changes, also for a whole day, where the end has no field. `BlockedMember` fills in
 * the doctor where there is just one, and otherwise offers a choice to users who may make it. The
 * caller loads the doctors with `useBlockableMembers` and passes them in, so that it can hold back
 * saving until they are there.
 */
import { type Ref, useEffect, useRef } from 'react';
import { useForm } from 'react-final-form';
import { type TextInput, View } from 'react-native';
import { Checkbox } from '#/components/Checkbox';
import { PlainDateFieldISO, PlainDateTimeFieldISO } from '#/components/forms/fieldKit/dateFields';
import { fillIn } from '#/components/forms/fieldKit/fillIn';
import { TextAreaField } from '#/components/forms/fieldKit/textFields';
import { useFieldErrors } from '#/components/forms/fieldKit/useFieldErrors';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { required } from '#/components/forms/validators';
import { AutoAssignDoctor } from '#/records/appointments/form/assign/AutoAssignDoctor';
import { changeTimes } from '#/records/schedules/timeChange';
import { AssignedDoctorComboboxField } from '#/records/team/AssignedDoctorComboboxField';
import { useAssignedDoctorsList } from '#/records/team/useAssignedDoctorsList';
import type { BlockedTimeFormValues } from './blockedTimeValues';

const MEMBER = 'assigned_organization_member_id';

/** The members whose time can be blocked: the doctors, and the one who is stored already. */
export const useBlockableMembers = (keepMembershipId: string | null) => {
  // The same options are spread into the combobox below, so that it lists the doctors counted
  // here. Disabled ones are left out, except the kept one, whose stored name would otherwise be
  // missing.
  const listed = { excludeDisabled: true, keepMembershipId };
  const { items: doctors, loadingState } = useAssignedDoctorsList(listed);
  return { listed, doctors, isLoading: loadingState === 'loading' };
};

type MemberProps = {
  members: ReturnType<typeof useBlockableMembers>;
  /**
   * When true, a doctor is required: nobody is proposed or filled in, and an empty field is an
   * error instead of closing the whole clinic.
   */
  isMemberAsked: boolean;
  viewerMembershipId: string | null;
  canSelectMember: boolean;
  readOnly: boolean;
};

/** Chooses whose time is blocked. A clinic with one doctor has no choice, unless the doctor is asked for. */
function BlockedMember({ members, isMemberAsked, viewerMembershipId, canSelectMember, readOnly }: MemberProps) {
  const form = useForm<BlockedTimeFormValues>();
  const { listed, doctors, isLoading } = members;
  // Undefined while the doctors load, when the doctor is asked for, and with none or several of
  // them. The combobox is then shown to those who may select.
  const only = !isMemberAsked && !isLoading && doctors.length === 1 ? doctors[0]?.id : undefined;
  useEffect(() => {
    // Comparing first avoids filling in a value that is already there. Without the right to
    // select, nothing is filled in here, since the form's `save` puts in the viewer's own
    // membership.
    if (canSelectMember && only && form.getState().values[MEMBER] !== only) fillIn(form, { [MEMBER]: only });
  }, [form, canSelectMember, only]);
  return (
    <>
      {!isMemberAsked && (
        <AutoAssignDoctor
          doctors={doctors}
          isLoadingDoctors={isLoading}
          viewerMemberId={viewerMembershipId}
          canAssignOthers={canSelectMember}
        />
      )}
      {canSelectMember && !only && (
        <AssignedDoctorComboboxField<BlockedTimeFormValues>
          {...listed}
          name={MEMBER}
          isOptional={!isMemberAsked}
          validate={isMemberAsked ? required : undefined}
          placeholder={isMemberAsked ? 'اختر طبيبًا' : 'العيادة مغلقة بالكامل - أو اختر طبيبًا'}
          searchPlaceholder="ابحث عن الطبيب"
          prioritizedMemberId={viewerMembershipId}
          isValidatable={isMemberAsked}
          readOnly={readOnly}
          testID="blocked-time-member"
        />
      )}
    </>
  );
}

/** Converts a field's value; an invalid date while the field holds no complete time. */
const toDate = (value: unknown) => new Date(typeof value === 'string' ? value : Number.NaN);

/** When the start is changed, moves the end along, so that the length stays. */
function EndFollowsStart() {
  const form = useForm<BlockedTimeFormValues>();
  const startsAt = useFormValue<string>('starts_at');
  // The last complete start, from which the shift is measured. It is a ref because updating it
  // must not render again.
  const former = useRef(toDate(startsAt));
  useEffect(() => {
    const to = toDate(startsAt);
    // An incomplete start gives NaN and is skipped without touching `former`. When a date is
    // cleared and typed anew, the shift is thus still measured from the start before the clearing.
    // The first run ends here, too, as both are equal.
    if (!(Number(to) && Number(to) !== Number(former.current))) return;
    const times = { startDate: former.current, endDate: toDate(form.getState().values.ends_at) };
    // Updated even if the end can't be moved below, so that the next change is measured from this
    // start.
    former.current = to;
    // Comparing with an invalid end gives false, so a missing end, or one that isn't after the
    // former start, stays as it is. Otherwise 10:00–11:00 with the start moved to 12:00 becomes
    // 12:00–13:00.
    const moved = times.endDate > times.startDate && changeTimes(times, { part: 'all', to });
    if (moved) fillIn(form, { ends_at: moved.endDate.toISOString() });
  }, [form, startsAt]);
  return null;
}

type Props = MemberProps & {
  /**
   * Decides which fields are shown: one date, or a start and an end with their times.
   */
  isAllDay: boolean;
  /** Absent for an existing time, which can't change between hours and a day off. */
  onAllDayChange?: (isAllDay: boolean) => void;
  /**
   * Goes to the reason, not to the first field. The form layer leaves it out while the doctors
   * load, so that the focus moves there only afterwards.
   */
  initialFocusRef?: Ref<TextInput>;
};

/** The fields of a blocked time. */
export const BlockedTimeFormBody = ({ isAllDay, onAllDayChange, initialFocusRef, ...member }: Props) => (
  <>
    <EndFollowsStart />
    {onAllDayChange && (
      <Checkbox
        label="طوال اليوم"
        isChecked={isAllDay}
        onChange={onAllDayChange}
        className="mb-2 self-start"
        testID="blocked-time-all-day"
      />
    )}
    {isAllDay ? (
      <PlainDateFieldISO<BlockedTimeFormValues>
        name="starts_at"
        label="التاريخ"
        tense="future"
        readOnly={member.readOnly}
        testID="blocked-time-date"
      />
    ) : (
      // On a phone the fields wrap, since a date with its time needs the full width.
      <View className="flex-row flex-wrap gap-x-2">
        <View className="min-w-52 flex-1">
          <PlainDateTimeFieldISO<BlockedTimeFormValues>
            name="starts_at"
            label="وقت البدء"
            tense="future"
            readOnly={member.readOnly}
            testID="blocked-time-start"
          />
        </View>
        <View className="min-w-52 flex-1">
          <PlainDateTimeFieldISO<BlockedTimeFormValues>
            name="ends_at"
            label="وقت الانتهاء"
            tense="future"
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
        isValidatable={'reason' in useFieldErrors()}
        readOnly={member.readOnly}
        testID="blocked-time-reason"
      />
    </View>
  </>
);
