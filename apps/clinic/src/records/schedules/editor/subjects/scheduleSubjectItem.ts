import type { ScheduleSubjectInfo } from '#/records/schedules/week/useScheduleSubjects';

/** An entry of the choice whose hours are shown. */
export type ScheduleSubjectItem = {
  key: string;
  textValue: string;
  memberId: string | null;
  userId: string | null;
  /** Has hours that are not saved yet. */
  isDirty: boolean;
};

/** Of the clinic, beside ids of members. */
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
