/*
 * Offers the export of the tasks that the current filters and search text select. It builds its
 * rows with the same query parameters as the list on the screen, but fetches all pages instead of
 * one at a time. The filters and the search text also go to the menu button by themselves, to be
 * named in the export.
 */
import { ExportMenuButton } from '#/components/export/ExportMenuButton';
import { useSystem } from '#/library/data/liveQueries';
import { fetchAllPaginatedSearchTableRows } from '#/library/export/fetchAllRows';
import type { TaskListFilters } from '#/records/tasks/filters/taskListFilters';
import { createBuildAllTasksQuery } from '#/records/tasks/list/createBuildAllTasksQuery';
import { tasksExportConfig } from '#/records/tasks/list/tasksExportConfig';
import { usePartRemark } from '#/records/team/usePartRemark';
import { searchForExport } from '#/records/treatments/list/treatmentExport';
import { useAllTasksQuery } from './useAllTasks';

type Props = { filters: TaskListFilters; searchText: string; isEmpty: boolean };

/** Exports the filtered list, together with the names of its filters. */
export function TasksExportButton({ filters, searchText, isEmpty }: Props) {
  const { db, dialect, dbHelpers } = useSystem();
  // A function, not the parameters: it is called when the rows are fetched, so overdue tasks are
  // judged at the moment of the export and not at the last render.
  const query = useAllTasksQuery(filters);
  const remarks = usePartRemark('tasks');
  return (
    <ExportMenuButton
      config={tasksExportConfig}
      filters={{ ...filters, search: searchForExport(searchText) }}
      fetchRows={(toItem, steps) =>
        fetchAllPaginatedSearchTableRows({
          table: 'todos',
          filterText: searchText,
          buildQuery: createBuildAllTasksQuery(query()),
          db,
          dialect,
          dbHelpers,
          toItem,
          ...steps,
        })
      }
      remarks={remarks}
      isEmpty={isEmpty}
    />
  );
}
