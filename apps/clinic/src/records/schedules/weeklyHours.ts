/** One open period of a weekday, in the clinic's wall-clock time. A day with a break has several. */
export type WeeklyHours = { dayOfWeek: string; startsAt: string; endsAt: string };

/** The columns of a stored period that say when it is. */
export type StoredHours = { day_of_week: string | null; starts_at: string | null; ends_at: string | null };

export const toWeeklyHours = ({ day_of_week, starts_at, ends_at }: StoredHours): WeeklyHours => ({
  dayOfWeek: day_of_week ?? '',
  startsAt: starts_at ?? '',
  endsAt: ends_at ?? '',
});

export type MemberWeeklyHours = WeeklyHours & { memberId: string };

/** When somebody works outside this clinic. */
export type ExternalCommitment = WeeklyHours & { userId: string };

/** Time without appointments: of one member, or with `memberId` null of the whole clinic. */
export type SchedulingBlockedTime = {
  id: string;
  memberId: string | null;
  /** Epoch milliseconds, as all times here. */
  startsAt: number;
  endsAt: number;
  isAllDay: boolean;
  reason: string | null;
};
