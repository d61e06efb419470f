import { listOrNull } from '#/library/lists/selections';
import type { TaskListFilters } from '#/records/tasks/filters/taskListFilters';

/**
 * Corrects the filters of old or foreign links: members of other clinics are dropped, and only open tasks are overdue.
 */
export const meaningfulTaskFilters = (
  filters: TaskListFilters,
  members: readonly { id: string }[],
): TaskListFilters => ({
  ...filters,
  status: filters.overdue ? 'open' : filters.status,
  members: listOrNull(filters.members?.filter((id) => id === null || members.some((member) => member.id === id))),
});
