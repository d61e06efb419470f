/*
 * Fills the draft with what surrounds the appointments: weekly hours, blocked times and to-dos.
 * Times within a day are minutes since midnight and days are offsets, with negative ones in the
 * past. Blocked times are both written as rows and returned as absences per doctor, from one
 * filtered list, so that what is stored and what is kept free can't differ.
 */
import {
  BLOCKED_TIMES,
  BLOCKED_WEEKDAYS,
  type BlockedTime,
  OPENING_HOURS,
  type Task,
  type Week,
} from './content/clinic.ts';
import type { Absence } from './diary.ts';
import type { Draft } from './draft.ts';
import { orderKey } from './orderKey.ts';

/**
 * 570 becomes '09:30:00'. The hours don't wrap, so 1440 gives '24:00:00'.
 */
const timeOf = (minutes: number) =>
  `${String(Math.floor(minutes / 60)).padStart(2, '0')}:${String(minutes % 60).padStart(2, '0')}:00`;

/**
 * A day with two periods gives two rows, and a day with an empty list gives none.
 */
const periodsOf = (week: Week) =>
  Object.entries(week).flatMap(([day_of_week, periods]) =>
    periods.map(([from, to]) => ({ day_of_week, starts_at: timeOf(from), ends_at: timeOf(to) })),
  );

export const addOpeningHours = ({ add, clinicId }: Draft): void => {
  for (const period of periodsOf(OPENING_HOURS)) {
    add('organization_work_schedules', { organization_id: clinicId, ...period });
  }
};

export const addOwnHours = ({ add }: Draft, organization_association_id: string, week: Week): void => {
  for (const period of periodsOf(week)) add('member_work_schedules', { organization_association_id, ...period });
};

/** From last Saturday on, with which a week begins. */
const inTheseWeeks = ({ calendar }: Draft): BlockedTime[] => {
  // Seven days in a row hold exactly one Saturday, so on a Monday this is -2. The two weeks
  // counted from it can therefore begin in the past.
  const saturday = [0, -1, -2, -3, -4, -5, -6].find((day) => calendar.weekday(day) === 'saturday') ?? 0;
  return Array.from({ length: 14 }, (_, index) => saturday + index).flatMap((day) => {
    const blocked = BLOCKED_WEEKDAYS[calendar.weekday(day)];
    return blocked ? { ...blocked, day } : [];
  });
};

/** Holidays and the doctors' own absences; gives for each doctor when nobody can be booked. */
export const addBlockedTimes = (
  draft: Draft,
  doctorIds: readonly string[],
  more: readonly BlockedTime[],
): Absence[][] => {
  const { add, calendar, firstDay, clinicId } = draft;
  // `doctor` is an index into `doctorIds`, and undefined stands for the whole clinic. Blocks for
  // an index that this clinic doesn't have are dropped, as are those on or before the first day.
  const blockedTimes = [...BLOCKED_TIMES, ...inTheseWeeks(draft), ...more].filter(
    ({ day, doctor }) => day > firstDay && (doctor === undefined || doctor < doctorIds.length),
  );
  for (const { day, days = 1, doctor, hours, reason } of blockedTimes) {
    // Without hours the block covers whole days, and `end_date` is the day after the last one: day
    // 3 with 2 days ends at the end of day 4, but has day 5 as its `end_date`.
    const times = hours
      ? { starts_at: calendar.at(day, hours[0]), ends_at: calendar.at(day, hours[1]) }
      : {
          starts_at: calendar.at(day, 0),
          ends_at: calendar.endOf(day + days - 1),
          start_date: calendar.dateOf(day),
          end_date: calendar.dateOf(day + days),
        };
    add('member_blocked_times', {
      organization_id: clinicId,
      member_id: doctor === undefined ? null : doctorIds[doctor],
      ...times,
      reason,
      created_at: calendar.past(day - 7, 9 * 60),
    });
  }
  // The default `doctor = index` makes a block without a doctor match every doctor. Longer blocks
  // are split into one absence a day, so 3 days from day 5 give days 5, 6 and 7, each from 0 to
  // 1440 if no hours are set.
  return doctorIds.map((_, index) =>
    blockedTimes
      .filter(({ doctor = index }) => doctor === index)
      .flatMap(({ day, days = 1, hours: [from, to] = [0, 24 * 60] }) =>
        Array.from({ length: days }, (_, later) => ({ day: day + later, from, to })),
      ),
  );
};

/** The to-do list: some done, some late, some for a whole day. */
export const addTasks = (
  { add, calendar, clinicId }: Draft,
  tasks: readonly Task[],
  memberIds: readonly string[],
): void => {
  const [owner] = memberIds;
  for (const [index, task] of tasks.entries()) {
    const { description, notes, day, minutes, reminderMinutes, isDone } = task;
    // Written down four days before the task is due, but counted from today at the latest: day -3
    // gives -7, day 5 gives -4, and no day gives -10. The index adds a minute each, which keeps
    // tasks of one day in list order.
    const created_at = calendar.past(Math.min(day ?? -6, 0) - 4, 9 * 60 + index);
    const isAllDay = day !== undefined && minutes === undefined;
    const id = add('todos', {
      organization_id: clinicId,
      description,
      notes: notes ?? null,
      assigned_organization_member_id: index % 4 === 3 ? null : memberIds[index % memberIds.length],
      created_by_organization_member_id: owner,
      due_at: day === undefined ? null : calendar.at(day, minutes ?? 0),
      due_date: isAllDay ? calendar.dateOf(day) : null,
      due_is_all_day: isAllDay ? 1 : 0,
      completed_at: isDone && day !== undefined ? calendar.past(day, 19 * 60) : null,
      order_key: orderKey(index),
      created_at,
    });
    // A reminder is a time on the due day, so a task without a day can't have one.
    if (day === undefined || reminderMinutes === undefined) continue;
    add('todo_reminders', { todo_id: id, remind_at: calendar.at(day, reminderMinutes), is_all_day: 0, created_at });
  }
};
