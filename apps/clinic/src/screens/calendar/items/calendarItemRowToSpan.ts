/*
 * Converts the rows of the calendar's query, in which four kinds of items share the same columns,
 * into spans with times and the details of their kind. `item_type` decides how the details are
 * read, and `is_all_day` how the times are: from moments in the local time zone, or from dates.
 * The span keeps the row's id with its prefix, while the details carry the id without it.
 */
import { differenceInCalendarDays, parseISO } from 'date-fns';
import { dateRangeToDayTimeSpan } from '#/components/calendar/dayTime';
import {
  type AppointmentItemMeta,
  BLOCKED_BLOCK_COLOR,
  type BlockedItemMeta,
  type CalendarItemMeta,
  type CalendarItemSpan,
  type RemoteEventItemMeta,
  TASK_BLOCK_COLOR,
  type TaskItemMeta,
} from '#/records/appointments/block/calendarItem';
import { getFullName } from '#/utils/getFullName';
import type { CalendarItemRow } from './calendarItemRow';
import { countWholeDays, wholeDays } from './wholeDays';

/**
 * The pattern is anchored and removes one prefix only: `task-task-1` becomes `task-1`.
 */
const toTaskMeta = (row: CalendarItemRow): TaskItemMeta => ({
  type: 'task',
  id: row.item_id.replace(/^task-/, ''),
  description: row.task_description,
  notes: row.notes,
  completed_at: row.task_completed_at,
  due_at: row.starts_at,
  due_date: row.due_date,
  due_is_all_day: Boolean(row.is_all_day),
  assigned_organization_member_id: row.assigned_organization_member_id,
  assigned_doctor_user_id: row.assigned_doctor_user_id,
  color: TASK_BLOCK_COLOR,
});

/**
 * The shared columns change their meaning here: the name is the absent member's, and `notes` is
 * the reason. `||` turns an empty name into null, which `??` would keep.
 */
const toBlockedMeta = (row: CalendarItemRow): BlockedItemMeta => ({
  type: 'member-blocked',
  id: row.item_id.replace(/^blocked-/, ''),
  assigned_organization_member_id: row.assigned_organization_member_id,
  assigned_doctor_user_id: row.assigned_doctor_user_id,
  assignee_name: getFullName(row) || null,
  starts_at: row.starts_at,
  ends_at: row.ends_at,
  start_date: row.start_date,
  reason: row.notes,
  is_all_day: Boolean(row.is_all_day),
  color: BLOCKED_BLOCK_COLOR,
});

const toRemoteEventMeta = (row: CalendarItemRow): RemoteEventItemMeta => ({
  type: 'calendar-event-remote',
  id: row.item_id.replace(/^remote-/, ''),
  user_id: row.event_user_id,
  user_external_calendar_id: row.event_user_external_calendar_id,
  title: row.event_title,
  status: row.event_status,
  is_all_day: Boolean(row.is_all_day),
  color: row.event_color,
});

/**
 * Has no `type`, unlike the other three, so a `switch` on the type meets appointments in its
 * default branch. A row without a status counts as scheduled.
 */
const toAppointmentMeta = (row: CalendarItemRow): AppointmentItemMeta => ({
  id: row.item_id,
  patient_profile_id: row.patient_profile_id,
  treatment_id: row.treatment_id,
  starts_at: row.starts_at,
  ends_at: row.ends_at,
  notes: row.notes,
  canceled_at: row.canceled_at,
  status: row.status ?? 'scheduled',
  assigned_organization_member_id: row.assigned_organization_member_id,
  assigned_doctor_user_id: row.assigned_doctor_user_id,
  treatment_assigned_organization_member_id: row.treatment_assigned_organization_member_id,
  assigned_chair_id: row.assigned_chair_id,
  color: row.chair_hex_color,
  created_at: row.created_at,
  updated_at: row.updated_at,
  treatment_type_step_id: row.treatment_type_step_id,
  patient_profile: {
    id: row.patient_profile_id,
    first_name: row.first_name,
    last_name: row.last_name,
    archived_at: row.patient_archived_at,
    number: row.patient_number,
  },
  treatment: { id: row.treatment_id },
  treatment_type: { id: row.treatment_type_id, name: row.treatment_type_name },
});

const toMeta = (row: CalendarItemRow): CalendarItemMeta => {
  switch (row.item_type) {
    case 'task':
      return toTaskMeta(row);
    case 'member-blocked':
      return toBlockedMeta(row);
    case 'calendar-event-remote':
      return toRemoteEventMeta(row);
    default:
      return toAppointmentMeta(row);
  }
};

/** The times of an all-day item, from its dates: its moments depend on the time zone in which it was entered. */
const wholeDaysOf = ({ due_date, start_date, end_date, starts_at, ends_at }: CalendarItemRow, origin: Date) => {
  // A range needs both of its dates. Otherwise a task's `due_date` serves as start and end, and
  // only without any date do the moments have to do.
  const [start, end] = start_date && end_date ? [start_date, end_date] : [due_date ?? starts_at, due_date ?? ends_at];
  // `parseISO` reads a bare date as local midnight. `new Date` would take it as midnight in UTC,
  // which is still the day before in the west.
  const [first, next] = [parseISO(start), parseISO(end)];
  // Counting calendar days instead of hours keeps a day of 23 or 25 hours whole. With an origin on
  // 28 April, leave from `2027-04-29` to `2027-05-02` begins on day 1 and fills 3 days, up to day
  // 3. A task, whose two dates are equal, still fills one day.
  return wholeDays(differenceInCalendarDays(first, origin), countWholeDays(first, next));
};

/** Converts a row into a span. Its days are counted from `origin`; they are no columns yet. */
export const calendarItemRowToSpan = (row: CalendarItemRow, origin: Date): CalendarItemSpan => {
  // Both 0 and null mean an item with times. Days before `origin` are negative, such as -1 for the
  // evening before it.
  const times = row.is_all_day
    ? wholeDaysOf(row, origin)
    : dateRangeToDayTimeSpan(origin, new Date(row.starts_at), new Date(row.ends_at));
  return { id: row.item_id, ...times, meta: toMeta(row) };
};
