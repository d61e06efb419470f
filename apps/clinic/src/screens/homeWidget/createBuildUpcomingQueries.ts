/*
 * Builds the two queries for the widget, the next appointments and the next tasks. Each builder
 * takes the organization and the present moment, and returns a function that still needs the
 * database. Both sort by time before they cut the list, so the limit drops the latest entries, and
 * the id settles the order of those at the same time. Chairs and people's names are joined from
 * the left: an appointment without a chair, or a task without an assignee, stays in the list with
 * nulls in those columns.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { addDays, startOfDay } from 'date-fns';
import type { Kysely } from 'kysely';
import { normalizedStatusExpr } from '#/records/appointments/appointmentStatus';
import { appointmentsInWindow } from '#/records/appointments/appointmentsInWindow';
import { treatmentServiceNameExpr } from '#/records/services/treatmentTypeNames';
import { pastTaskPredicate } from '#/records/tasks/list/taskDue';

type Db = Kysely<ClinicDatabase>;

/**
 * Applies to each query by itself, so the two together give up to 16 rows.
 */
export const WIDGET_ITEM_LIMIT = 8;
/**
 * Counted from the present moment, not from midnight: on 1 March at 10:00 the window ends on 15
 * March at 10:00.
 */
const APPOINTMENT_DAYS = 14;
/**
 * On 10 March at 09:00, tasks are read from the start of 9 March until 25 March at 09:00. Those in
 * that range that are already past are then taken out by a predicate of their own.
 */
const TASK_DAYS = 15;

/** A clinic's next appointments, including those that have begun. */
export const createBuildUpcomingAppointmentsQuery = (organizationId: string, now: Date) => (db: Db) =>
  appointmentsInWindow(
    db,
    { start: now, end: addDays(now, APPOINTMENT_DAYS) },
    { includeCanceled: false },
    organizationId,
  )
    // Leave out appointments whose patient the member may not see: the widget could not name them.
    .where('patient_profiles.id', 'is not', null)
    .leftJoin('chairs', 'chairs.id', 'patient_appointments.assigned_chair_id')
    .leftJoin('user_profiles', 'user_profiles.user_id', 'user_organization_associations.user_id')
    .select([
      'patient_appointments.id',
      'patient_appointments.starts_at',
      'patient_appointments.ends_at',
      'patient_profiles.first_name',
      'patient_profiles.last_name',
      'treatments.treatment_type_id',
      'chairs.name as chair_name',
      'chairs.hex_color as chair_hex_color',
      'user_profiles.first_name as doctor_first_name',
      'user_profiles.last_name as doctor_last_name',
    ])
    .select([
      treatmentServiceNameExpr().as('treatment_type_name'),
      normalizedStatusExpr('patient_appointments').as('status'),
    ])
    .orderBy('patient_appointments.starts_at')
    .orderBy('patient_appointments.id')
    .limit(WIDGET_ITEM_LIMIT);

/** A clinic's next tasks, done or not. */
export const createBuildUpcomingTasksQuery = (organizationId: string, now: Date) => (db: Db) =>
  db
    .selectFrom('todos')
    .leftJoin(
      'user_organization_associations',
      'user_organization_associations.id',
      'todos.assigned_organization_member_id',
    )
    .leftJoin('user_profiles', 'user_profiles.user_id', 'user_organization_associations.user_id')
    .where('todos.organization_id', '=', organizationId)
    // All-day tasks are due at midnight in the time zone of whoever entered them, which may have been yesterday here.
    .where('todos.due_at', '>=', startOfDay(addDays(now, -1)).toISOString())
    .where('todos.due_at', '<=', addDays(now, TASK_DAYS).toISOString())
    .where(({ not }) => not(pastTaskPredicate(now)))
    .select([
      'todos.id',
      'todos.description',
      'todos.due_at',
      'todos.due_date',
      'todos.due_is_all_day',
      'todos.completed_at',
      'user_profiles.first_name',
      'user_profiles.last_name',
    ])
    .orderBy('todos.due_at')
    .orderBy('todos.id')
    .limit(WIDGET_ITEM_LIMIT);
