import { createPersistedSortStore } from '#/library/lists/sorting/createPersistedSortStore';
import type { TaskListFilters } from '../filters/taskListFilters';
import { getTaskSortOptions, getTaskSortScopeKey } from './taskSorts';

export const tasksListSortStore = createPersistedSortStore('tasks.listSortOrders.v1');

/** The order of the list under these filters, as it was last chosen for just them. */
export const useTaskListSort = (filters: TaskListFilters) =>
  tasksListSortStore.useSort(getTaskSortScopeKey(filters), getTaskSortOptions(filters));
