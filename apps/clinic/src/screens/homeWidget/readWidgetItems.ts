/*
 * Reads what the widget lists from the clinic's database. One function finds the clinic, and the
 * others take its id, where null leads to an empty list without a query. Appointments and tasks
 * are read separately for the same `now`, turned into items with a `sortKey`, then merged by that
 * key and cut to the widget's limit.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { effectiveUserId$ } from '#/library/session/state';
import { deviceStorage } from '#/library/storage/persisted';
import { createBuildBanQuery, createBuildOrganizationsQuery } from '#/library/user/queries';
import { SELECTED_ORGANIZATION_KEY } from '#/library/user/selectOrganization';
import { wholeDayOf } from '#/records/tasks/list/taskDue';
import {
  createBuildUpcomingAppointmentsQuery,
  createBuildUpcomingTasksQuery,
  WIDGET_ITEM_LIMIT,
} from './createBuildUpcomingQueries';
import { localDayKey } from './dayKeys';
import type { AppointmentItem, TaskItem, WidgetItem } from './widgetItem';

type Db = Kysely<ClinicDatabase>;

/** The clinic in which the application would open; null without one, or if the user or the clinic is banned. */
export const resolveWidgetOrganizationId = async (db: Db): Promise<string | null> => {
  const userId = effectiveUserId$.peek() ?? '';
  if (await createBuildBanQuery(userId)(db).executeTakeFirst()) return null;
  const clinics = await createBuildOrganizationsQuery(userId)(db).execute();
  const chosenId = deviceStorage.getString(SELECTED_ORGANIZATION_KEY);
  // The stored choice may be out of date, for instance after the user left that clinic. It counts
  // only if it is among the user's clinics; otherwise the first one of the query is taken.
  const clinic = clinics.find(({ organization_id: id }) => id && id === chosenId) ?? clinics[0];
  // A banned clinic gives null, even if the user has others.
  return clinic && !clinic.organization_banned_at ? clinic.organization_id : null;
};

export const getUpcomingAppointments = async (
  db: Db,
  organizationId: string | null,
  now: Date,
): Promise<AppointmentItem[]> => {
  if (!organizationId) return [];
  const rows = await createBuildUpcomingAppointmentsQuery(organizationId, now)(db).execute();
  return rows.flatMap((row) => {
    const { id, starts_at: startsAt, ends_at: endsAt } = row;
    // Without both times an appointment can't be placed, so `flatMap` drops it.
    if (!startsAt || !endsAt) return [];
    const day = localDayKey(new Date(startsAt));
    // The key sorts by local day, then by the digit, then by time and id. The digit 1 puts
    // appointments after all-day tasks, which have 0, and level with other tasks. Days and ISO
    // times in one format sort as text in the order of time.
    return {
      kind: 'appointment',
      id,
      day,
      sortKey: `${day}|1|${startsAt}|${id}`,
      startsAt,
      endsAt,
      firstName: row.first_name,
      lastName: row.last_name,
      treatmentTypeId: row.treatment_type_id,
      treatmentTypeName: row.treatment_type_name,
      chairName: row.chair_name,
      chairHexColor: row.chair_hex_color,
      doctorFirstName: row.doctor_first_name,
      doctorLastName: row.doctor_last_name,
      status: row.status,
    };
  });
};

export const getUpcomingTasks = async (db: Db, organizationId: string | null, now: Date): Promise<TaskItem[]> => {
  if (!organizationId) return [];
  const rows = await createBuildUpcomingTasksQuery(organizationId, now)(db).execute();
  return rows.flatMap((row) => {
    const { id, due_at: dueAt } = row;
    if (!dueAt) return [];
    const isAllDay = Boolean(row.due_is_all_day);
    // A whole-day task keeps its date in every time zone. For other tasks the day depends on the
    // device's zone, as it does for appointments.
    const day = wholeDayOf(row)?.toString() ?? localDayKey(new Date(dueAt));
    return {
      kind: 'task',
      id,
      day,
      sortKey: `${day}|${isAllDay ? 0 : 1}|${dueAt}|${id}`,
      description: row.description ?? '',
      isAllDay,
      dueAt,
      isCompleted: Boolean(row.completed_at),
      assigneeFirstName: row.first_name,
      assigneeLastName: row.last_name,
    };
  });
};

/** A clinic's next appointments and tasks, in the order of the widget. */
export const getUpcomingWidgetItems = async (
  db: Db,
  organizationId: string | null,
  now: Date,
): Promise<WidgetItem[]> => {
  // If one of the reads fails, both are given up, so the widget isn't drawn from half of the data.
  const [appointments, tasks] = await Promise.all([
    getUpcomingAppointments(db, organizationId, now),
    getUpcomingTasks(db, organizationId, now),
  ]);
  // Cut only after merging, since the earliest items may all come from one of the two lists.
  return [...appointments, ...tasks].sort((a, b) => a.sortKey.localeCompare(b.sortKey)).slice(0, WIDGET_ITEM_LIMIT);
};
