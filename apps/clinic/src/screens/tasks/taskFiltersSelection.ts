import { RESET_VALUE } from '#/library/lists/selections';
import {
  assigneeSelectionKeys,
  parseAssigneeSelectionKeys,
  resolveAssigneeExclusivity,
} from '#/records/tasks/filters/assigneeSelection';
import { isAssigneeFilterEmpty } from '#/records/tasks/filters/taskAssignees';
import { EMPTY_TASK_FILTERS, TASK_DUE_FILTERS, type TaskListFilters } from '#/records/tasks/filters/taskListFilters';
import { resolveStatusAxis, statusSelectionKeys } from '#/records/tasks/filters/taskStatusPills';

/** The values of the chosen pills. "All" stands for everybody's tasks, and clears the other filters too. */
export const selectionFromTaskFilters = (filters: TaskListFilters): string[] => [
  ...(isAssigneeFilterEmpty(filters) ? [RESET_VALUE] : assigneeSelectionKeys(filters)),
  ...(filters.due ? [filters.due] : []),
  ...statusSelectionKeys(filters),
];

/** The filters after the selection of the pills changed. */
export const taskFiltersFromSelection = (prev: TaskListFilters, next: readonly string[]): TaskListFilters => {
  const wasReset = selectionFromTaskFilters(prev).includes(RESET_VALUE);
  if (next.includes(RESET_VALUE) !== wasReset) return EMPTY_TASK_FILTERS;
  const days = TASK_DUE_FILTERS.filter((due) => next.includes(due));
  return {
    ...resolveAssigneeExclusivity({ prev, next: parseAssigneeSelectionKeys(next) }),
    ...resolveStatusAxis({ prev, nextStatusKeys: next }),
    // Only one due date can be chosen: the one that was pressed last.
    due: days.find((due) => due !== prev.due) ?? days[0] ?? null,
  };
};
