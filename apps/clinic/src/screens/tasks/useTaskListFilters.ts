import { useCallback, useMemo } from 'react';
import { useUrlState } from '#/library/lists/urlState/useUrlState';
import { useListFilterTracking } from '#/library/lists/usage/useListFilterTracking';
import { useOrganization } from '#/library/user/organizationContext';
import {
  type TaskListFilters,
  taskFiltersFromUrl,
  taskFiltersParsersByUrlKey,
  taskFiltersToUrl,
} from '#/records/tasks/filters/taskListFilters';

/** The list's name in usage events. */
export const TASKS_LIST = 'tasks';

/** The filters of the clinic's tasks. The tab keeps them in its address, the panel beside the calendar in itself. */
export const useTaskListFilters = () => {
  const { organizationId } = useOrganization();
  const [state, setState] = useUrlState(taskFiltersParsersByUrlKey, organizationId);
  const filters = useMemo(() => taskFiltersFromUrl(state), [state]);
  const track = useListFilterTracking(TASKS_LIST);
  const setFilters = useCallback(
    (next: TaskListFilters) => {
      track(filters, next);
      setState(taskFiltersToUrl(next));
    },
    [filters, setState, track],
  );
  return [filters, setFilters] as const;
};
