import { listOrNull } from '#/library/lists/selections';
import type { TaskListFilters } from '#/records/tasks/filters/taskListFilters';

/** Whatever an old or foreign link asks for: members of other clinics are nobody here, and only open tasks are late. */
export const meaningfulTaskFilters = (
  filters: TaskListFilters,
  members: readonly { id: string }[],
): TaskListFilters => ({
  ...filters,
  status: filters.overdue ? 'open' : filters.status,
  members: listOrNull(filters.members?.filter((id) => id === null || members.some((member) => member.id === id))),
});
