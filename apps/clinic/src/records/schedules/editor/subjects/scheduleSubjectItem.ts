import type { ScheduleSubjectInfo } from '#/records/schedules/week/useScheduleSubjects';

/** An entry in `SubjectList` or `SubjectSelect`. */
export type ScheduleSubjectItem = {
  key: string;
  textValue: string;
  memberId: string | null;
  userId: string | null;
  /** Whether there are unsaved changes. */
  isDirty: boolean;
};

/** The clinic's key; those of members are their ids. */
const CLINIC_KEY = 'clinic';

export const scheduleSubjectItem = (
  { memberId, userId, label }: ScheduleSubjectInfo,
  dirtyMemberIds: readonly (string | null)[],
): ScheduleSubjectItem => ({
  key: memberId ?? CLINIC_KEY,
  textValue: label,
  memberId,
  userId,
  isDirty: dirtyMemberIds.includes(memberId),
});
