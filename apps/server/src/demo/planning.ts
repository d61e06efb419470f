/*
 * Adds the clinic's opening hours, its members' working hours and absences, and a to-do list. Both
 * functions take member ids whose order matters: the first member creates the tasks, and the
 * second has the absence and the preference.
 */
import { TASKS } from './content/catalogue.ts';
import type { Draft } from './draft.ts';

/**
 * Friday is left out, so neither the clinic nor its members get hours on it.
 */
const WORKING_DAYS = ['saturday', 'sunday', 'monday', 'tuesday', 'wednesday', 'thursday'] as const;

/** When the clinic is open and its members are there. */
export const addSchedules = ({ add, clinicId, calendar }: Draft, memberIds: readonly string[]) => {
  for (const day_of_week of WORKING_DAYS) {
    const hours = { day_of_week, starts_at: '10:00:00', ends_at: day_of_week === 'thursday' ? '16:00:00' : '20:00:00' };
    add('organization_work_schedules', { organization_id: clinicId, ...hours });
    for (const organization_association_id of memberIds)
      add('member_work_schedules', { organization_association_id, ...hours });
  }
  const member_id = memberIds[1];
  add('member_blocked_times', {
    organization_id: clinicId,
    member_id,
    starts_at: calendar.at(3, 14 * 60),
    ends_at: calendar.at(3, 16 * 60),
    reason: 'مؤتمر نقابة أطباء الأسنان',
    created_at: calendar.at(-4, 9 * 60),
  });
  // Without a `member_id` this names no single member. `end_date` is the last day off, whereas
  // `ends_at` is the midnight after it, the start of day 26.
  add('member_blocked_times', {
    organization_id: clinicId,
    start_date: calendar.dateOf(24),
    end_date: calendar.dateOf(25),
    starts_at: calendar.at(24, 0),
    ends_at: calendar.at(26, 0),
    reason: 'عطلة رسمية',
    created_at: calendar.at(-4, 9 * 60),
  });
  add('member_scheduling_preferences', { organization_id: clinicId, member_id, preferred_day_period: 'afternoon' });
};

/** The to-do list: some done, one late, one for a whole day. */
export const addTasks = ({ add, clinicId, calendar }: Draft, memberIds: readonly string[]) => {
  for (const [index, description] of TASKS.entries()) {
    // The place in the list picks the day: task 0 is two days late, task 7 and any beyond the
    // eighth have none.
    const day = [-2, 0, 0, 1, 2, 4, 9, null][index] ?? null;
    const isAllDay = index % 3 === 1;
    // Task 3 is due tomorrow at 13:30, being 12:00 and three half hours, and is assigned to
    // nobody.
    const id = add('todos', {
      organization_id: clinicId,
      description,
      assigned_organization_member_id: index % 4 === 3 ? null : memberIds[index % memberIds.length],
      created_by_organization_member_id: memberIds[0],
      due_at: day === null ? null : calendar.at(day, isAllDay ? 0 : 12 * 60 + index * 30),
      due_date: day !== null && isAllDay ? calendar.dateOf(day) : null,
      due_is_all_day: isAllDay ? 1 : 0,
      completed_at: index === 1 || index === 4 ? calendar.at(0, 9 * 60) : null,
      order_key: `a${index}`,
      created_at: calendar.at(-5, 9 * 60 + index),
    });
    // Task 2 is due today at 13:00, so this comes two hours before.
    if (index === 2) add('todo_reminders', { todo_id: id, remind_at: calendar.at(0, 11 * 60), is_all_day: 0 });
  }
};
