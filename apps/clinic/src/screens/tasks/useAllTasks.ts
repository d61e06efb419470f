import { useValue } from '@legendapp/state/react';
import { useEffect } from 'react';
import { useToday } from '#/components/dates/useToday';
import { usePaginatedSearchTable } from '#/library/lists/paging/usePaginatedSearchTable';
import { minute$ } from '#/library/locale/deviceLocale';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useWeekStartsOn } from '#/library/locale/useWeekStartsOn';
import { useOrganization } from '#/library/user/organizationContext';
import { useOrganizationMembers } from '#/library/user/useOrganizationMembers';
import { getAppointmentDateRange } from '#/records/patients/list/appointmentPeriods';
import type { TaskListFilters } from '#/records/tasks/filters/taskListFilters';
import { resolveTaskScope } from '#/records/tasks/filters/taskScope';
import {
  ALL_TASKS_TABLES,
  type AllTasksQuery,
  createBuildAllTasksQuery,
} from '#/records/tasks/list/createBuildAllTasksQuery';
import { useTaskListSort } from '#/records/tasks/list/useTaskListSort';
import { useTaskReader } from '#/records/tasks/list/useTaskReader';

/**
 * Returns a function that gives the parameters of the list's query. Which tasks are overdue depends on when it is
 * called.
 */
export const useAllTasksQuery = (filters: TaskListFilters) => {
  const { organizationId } = useOrganization();
  const reader = useTaskReader();
  const scope = resolveTaskScope(filters, reader.memberId, useOrganizationMembers());
  const weekStartsOn = useWeekStartsOn();
  const { sort } = useTaskListSort(filters);
  const { status, overdue, due } = filters;
  return (): AllTasksQuery => {
    const now = new Date();
    const days = due && getAppointmentDateRange({ [due]: true }, weekStartsOn, now);
    return {
      organizationId,
      reader,
      scope,
      status,
      overdueAsOfIso: overdue ? now.toISOString() : null,
      dueRange: days ? { fromIso: days.start, toIsoExclusive: days.end } : null,
      sort,
    };
  };
};

type Options = { filters: TaskListFilters; searchText: string };

/** The clinic's tasks as the list shows them, a page at a time. */
export const useAllTasks = ({ filters, searchText }: Options) => {
  const query = useAllTasksQuery(filters);
  // Renders again at midnight, when "today" and "this week" are other days.
  useToday();
  const { overdueAsOfIso: _, ...shown } = query();
  // The days of whole-day tasks begin with local midnight.
  const { timeZone } = useLocale();
  const list = usePaginatedSearchTable({
    table: 'todos',
    filterText: searchText,
    keys: [shown, filters.overdue, timeZone],
    buildQuery: (db) => createBuildAllTasksQuery(query())(db),
    watchedTables: ALL_TASKS_TABLES,
    name: 'tasks:list',
    withFilteredCount: true,
  });

  // A list of overdue tasks is read again each minute, since further tasks become overdue.
  const { reload } = list;
  const minute = useValue(() => filters.overdue && minute$.get());
  useEffect(() => {
    if (minute) reload();
  }, [minute, reload]);
  return list;
};
