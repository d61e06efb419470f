/*
 * Builds one SQL query that returns appointments, tasks, blocked periods and external calendar
 * events as rows of the same shape. Each kind has its own function, which narrows its table to the
 * window and the filter and then maps its columns through `asItem`. The exported builder starts
 * from the appointments and appends the other kinds with `union all`, leaving out those that their
 * scope hides. Nothing here orders the rows, so a reader of the result must not rely on their
 * order.
 */
import { DAY_MS } from '@quorvelane/domain/durations';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, type RawBuilder, sql } from 'kysely';
import { allHold } from '#/library/data/allHold';
import { anyHolds } from '#/library/data/anyHolds';
import { rememberBuilders } from '#/library/data/rememberBuilders';
import { appointmentsInWindow, type ItemsWindow, isIn, isInOrNone } from '#/records/appointments/appointmentsInWindow';
import { LONGEST_EVENT_MS } from '#/records/appointments/longestTimes';
import { namesakeNumberExpr } from '#/records/patients/namesakes/namesakeSql';
import { treatmentServiceNameExpr } from '#/records/services/treatmentTypeNames';
import { taskAssigneePredicate } from '#/records/tasks/filters/taskScope';
import { toPlainDate } from '#/utils/plainDates';
import type { BlockedPeriodsScope, CalendarItemsFilter, CalendarScope } from '../filters/calendarScopes';
import type { CalendarItemRow } from './calendarItemRow';

type Db = Kysely<ClinicDatabase>;
/**
 * A bare string here is read as a column name, so a constant has to be an SQL fragment with its
 * own quotes: 'notes' selects the column notes, while sql`'task'` selects the text task.
 */
type Columns = Partial<Record<keyof CalendarItemRow, RawBuilder<unknown> | string>>;

/** All columns in a fixed order, which `union all` needs. */
const COLUMNS = Object.keys({
  item_type: 0,
  item_id: 0,
  is_all_day: 0,
  notes: 0,
  task_description: 0,
  task_completed_at: 0,
  due_date: 0,
  assigned_organization_member_id: 0,
  assigned_doctor_user_id: 0,
  first_name: 0,
  last_name: 0,
  starts_at: 0,
  ends_at: 0,
  start_date: 0,
  end_date: 0,
  patient_profile_id: 0,
  treatment_id: 0,
  canceled_at: 0,
  status: 0,
  treatment_assigned_organization_member_id: 0,
  assigned_chair_id: 0,
  chair_hex_color: 0,
  created_at: 0,
  updated_at: 0,
  treatment_type_step_id: 0,
  patient_archived_at: 0,
  patient_number: 0,
  treatment_type_id: 0,
  treatment_type_name: 0,
  event_user_id: 0,
  event_user_external_calendar_id: 0,
  event_title: 0,
  event_status: 0,
  event_color: 0,
} satisfies Record<keyof CalendarItemRow, 0>) as (keyof CalendarItemRow)[];

/**
 * The columns of one kind of item; a text is the name of a column. Those that it lacks are null, since `union all`
 * needs the same columns in every query.
 */
const asItem = (columns: Columns) =>
  COLUMNS.map((name) => {
    // Every column gets its alias even when it is null, so the row keeps its full set of keys. The
    // position in `COLUMNS` decides which values `union all` stacks together, not the order in
    // which a kind lists them.
    const value = columns[name] ?? sql`null`;
    return (typeof value === 'string' ? sql.ref(value) : value).as(name);
  });

/**
 * Keeps ids from different tables apart once they share a list: a task with the id 7 becomes
 * task-7, a blocked period with the same id blocked-7. The bare `id` is unambiguous because the
 * queries that use this read from a single table. Appointments keep their plain id.
 */
const withPrefix = (prefix: string) => sql`${sql.lit(prefix)} || id`;

/** The user of a membership. */
const userIdOf = (membership: string) =>
  sql`(select user_id from user_organization_associations where id = ${sql.ref(membership)})`;

/**
 * Goes from the membership to its user and from there to the profile. A null membership matches no
 * row, so the name is null as well. Callers pass the membership with its table name, so that it
 * means the outer row and not a column of the inner table.
 */
const nameOf = (name: 'first_name' | 'last_name', membership: string) =>
  sql`(select ${sql.ref(name)} from user_profiles where user_id = ${userIdOf(membership)} limit 1)`;

/**
 * Shifts a moment, backwards if `ms` is negative, and writes it as ISO text in UTC, where the
 * order of the texts is the order in time.
 */
const near = (moment: Date, ms: number) => new Date(moment.getTime() + ms).toISOString();
const firstDayOf = ({ start }: ItemsWindow) => String(toPlainDate(start));
/**
 * The window's last day is itself shown, so `start_date` and `due_date` may equal it. An item's
 * `end_date`, however, is the day after its last: one from 2 to 3 March covers just the 2nd, and a
 * window that begins on the 3rd leaves it out, since 3 is not greater than 3.
 */
const lastDayOf = ({ end }: ItemsWindow) => String(toPlainDate(end));

/**
 * Whether an item overlaps the window. All-day items are compared by their dates: their moments belong to the time zone
 * in which they were entered, which may differ from this one by up to a day.
 */
const reachesInto = (window: ItemsWindow) => sql<boolean>`starts_at <= ${near(window.end, DAY_MS)}
  and ends_at >= ${near(window.start, -DAY_MS)}
  and case when start_date is null
    then starts_at <= ${near(window.end, 0)} and ends_at >= ${near(window.start, 0)}
    else start_date <= ${lastDayOf(window)} and end_date > ${firstDayOf(window)} end`;

/**
 * The window, the filters and the joins to patients, treatments and memberships come from
 * `appointmentsInWindow`. The chair is joined with a left join, so that an appointment without one
 * stays in the list with a null colour. The names here are the patient's, whereas blocked periods
 * fill the same columns with the member's.
 */
const appointments = (db: Db, window: ItemsWindow, { filters, organizationId }: CalendarItemsFilter) =>
  appointmentsInWindow(db, window, filters, organizationId)
    .leftJoin('chairs', 'chairs.id', 'patient_appointments.assigned_chair_id')
    .select(
      asItem({
        item_type: sql`'appointment'`,
        item_id: 'patient_appointments.id',
        notes: 'patient_appointments.notes',
        assigned_organization_member_id: 'patient_appointments.assigned_organization_member_id',
        assigned_doctor_user_id: 'user_organization_associations.user_id',
        first_name: 'patient_profiles.first_name',
        last_name: 'patient_profiles.last_name',
        starts_at: 'patient_appointments.starts_at',
        ends_at: 'patient_appointments.ends_at',
        patient_profile_id: 'patient_appointments.patient_profile_id',
        treatment_id: 'patient_appointments.treatment_id',
        canceled_at: 'patient_appointments.canceled_at',
        status: 'patient_appointments.status',
        treatment_assigned_organization_member_id: 'treatments.assigned_organization_member_id',
        assigned_chair_id: 'patient_appointments.assigned_chair_id',
        chair_hex_color: 'chairs.hex_color',
        created_at: 'patient_appointments.created_at',
        updated_at: 'patient_appointments.updated_at',
        treatment_type_step_id: 'patient_appointments.treatment_type_step_id',
        patient_archived_at: 'patient_profiles.archived_at',
        patient_number: namesakeNumberExpr,
        treatment_type_id: 'treatments.treatment_type_id',
        treatment_type_name: treatmentServiceNameExpr(),
      }),
    );

/**
 * The bounds on `due_at` are a day too wide on purpose, and the `case` then decides exactly. Take
 * 5 March in a clinic at UTC+3, which begins on 4 March at 21:00 UTC. A task for that date whose
 * `due_at` is midnight at UTC+10 lies at 14:00 UTC on the 4th: outside the exact window, inside
 * the wide one, and kept by its `due_date`. Tasks without `due_at` drop out. With both completion
 * switches off, the two conditions exclude each other and no task remains.
 */
const tasks = (db: Db, window: ItemsWindow, { filters, organizationId, taskScope }: CalendarItemsFilter) =>
  db
    .selectFrom('todos')
    .where('organization_id', '=', organizationId)
    .where('due_at', '>=', near(window.start, -DAY_MS))
    .where('due_at', '<=', near(window.end, DAY_MS))
    .where(
      allHold([
        sql`case when due_date is null
          then due_at between ${near(window.start, 0)} and ${near(window.end, 0)}
          else due_date between ${firstDayOf(window)} and ${lastDayOf(window)} end`,
        taskAssigneePredicate(sql.ref('assigned_organization_member_id'), taskScope),
        filters.showCompletedTasks ? null : sql`completed_at is null`,
        filters.showIncompleteTasks ? null : sql`completed_at is not null`,
      ]),
    )
    .select(
      asItem({
        item_type: sql`'task'`,
        item_id: withPrefix('task-'),
        is_all_day: 'due_is_all_day',
        notes: 'notes',
        task_description: 'description',
        task_completed_at: 'completed_at',
        starts_at: 'due_at',
        ends_at: 'due_at',
        updated_at: 'updated_at',
        due_date: 'due_date',
        assigned_organization_member_id: 'assigned_organization_member_id',
        assigned_doctor_user_id: userIdOf('todos.assigned_organization_member_id'),
      }),
    );

/**
 * A row without `member_id` is a period of the whole clinic, and `includeOrgWide` decides whether
 * such rows are kept.
 */
const isOfMembers = ({ memberIds, includeOrgWide }: BlockedPeriodsScope) => {
  // Plain SQL `in` does not match null, hence the helper that accepts it in the list. An empty
  // list also takes this branch: with `includeOrgWide` it becomes [null], which leaves the
  // clinic's own periods.
  if (memberIds) return isInOrNone('member_id', includeOrgWide ? [...memberIds, null] : memberIds);
  // Without a list every member counts, so a condition is needed only to drop the clinic's own
  // periods.
  return includeOrgWide ? null : sql<boolean>`member_id is not null`;
};

/**
 * A period is all-day exactly when it has a `start_date`, the same test by which `reachesInto`
 * chooses between dates and moments. Periods of the whole clinic get null names, as they have no
 * member to look up.
 */
const blockedTimes = (db: Db, window: ItemsWindow, { organizationId, blockedScope }: CalendarItemsFilter) =>
  db
    .selectFrom('member_blocked_times')
    .where('organization_id', '=', organizationId)
    .where(allHold([reachesInto(window), isOfMembers(blockedScope)]))
    .select(
      asItem({
        item_type: sql`'member-blocked'`,
        item_id: withPrefix('blocked-'),
        is_all_day: sql`start_date is not null`,
        notes: 'reason',
        assigned_organization_member_id: 'member_id',
        assigned_doctor_user_id: userIdOf('member_blocked_times.member_id'),
        first_name: nameOf('first_name', 'member_blocked_times.member_id'),
        last_name: nameOf('last_name', 'member_blocked_times.member_id'),
        starts_at: 'starts_at',
        ends_at: 'ends_at',
        start_date: 'start_date',
        end_date: 'end_date',
        updated_at: 'updated_at',
      }),
    );

/** Whether an event belongs to the viewer's calendars, or to those that colleagues in this clinic share. */
const isOfCalendars = ({ viewerUserId, own, members }: CalendarScope, organizationId: string) => {
  // `is` and `is not` never yield null, even for a null user, so each event falls on exactly one
  // of the two sides. A missing `own` list adds no condition.
  const ofViewer = [sql<boolean>`user_id is ${viewerUserId}`, own && isIn('user_external_calendar_id', own)];
  // The events are not filtered by organization elsewhere in this query, so the membership check
  // is what limits colleagues to this clinic.
  const ofColleagues = [
    sql<boolean>`user_id is not ${viewerUserId}`,
    sql<boolean>`user_id in (select user_id from user_organization_associations
      where organization_id = ${organizationId})`,
    members && isIn('user_id', members),
  ];
  return anyHolds([allHold(ofViewer), allHold(ofColleagues)]);
};

/**
 * An event may begin before the window and still reach into it, so the lower bound goes back by
 * the longest duration. This presumes that no event lasts longer than `LONGEST_EVENT_MS`. The
 * status is compared with `is not` because `<>` would also drop events whose status is null.
 */
const externalEvents = (db: Db, window: ItemsWindow, { organizationId, calendarScope }: CalendarItemsFilter) =>
  db
    .selectFrom('external_calendar_events')
    .where('starts_at', '>=', near(window.start, -LONGEST_EVENT_MS))
    .where(allHold([reachesInto(window), isOfCalendars(calendarScope, organizationId)]))
    .where(sql<boolean>`status is not 'cancelled'`)
    .select(
      asItem({
        item_type: sql`'calendar-event-remote'`,
        item_id: withPrefix('remote-'),
        is_all_day: 'is_all_day',
        starts_at: 'starts_at',
        ends_at: 'ends_at',
        start_date: 'start_date',
        end_date: 'end_date',
        event_user_id: 'user_id',
        event_user_external_calendar_id: 'user_external_calendar_id',
        // Only the calendar's owner has the titles on their device.
        event_title: sql`(select title from external_calendar_event_details
          where id = external_calendar_events.id)`,
        event_status: 'status',
        event_color: sql`(select color from user_external_calendars
          where id = external_calendar_events.user_external_calendar_id)`,
      }),
    );

/**
 * The query of everything that the calendar shows between `start`, the first moment of a day, and `end`, the last of
 * one. The shown page, its neighbours, prefetching and the export share one cached query for the same days.
 */
export const createBuildCalendarItemsQuery = rememberBuilders((start: Date, end: Date, filter: CalendarItemsFilter) => {
  const { taskScope, blockedScope, calendarScope } = filter;
  const window = { start, end };
  // Both lists must be present and empty. A missing list means no restriction, so an empty `own`
  // with no `members` still queries the colleagues' events.
  const areEventsHidden = calendarScope.own?.length === 0 && calendarScope.members?.length === 0;
  return (db: Db) => {
    const others = [
      !taskScope.hidden && tasks(db, window, filter),
      !blockedScope.hidden && blockedTimes(db, window, filter),
      !areEventsHidden && externalEvents(db, window, filter),
    ].filter((items) => items !== false);
    // If the other kinds are all hidden, the appointments stand alone. The cast changes just the
    // type: that the rows fit it rests on `COLUMNS`.
    return appointments(db, window, filter).unionAll(others).$castTo<CalendarItemRow>();
  };
});
