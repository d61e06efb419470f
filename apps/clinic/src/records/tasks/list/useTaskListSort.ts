import { createPersistedSortStore } from '#/library/lists/sorting/createPersistedSortStore';
import type { TaskListFilters } from '../filters/taskListFilters';
import { getTaskSortOptions, getTaskSortScopeKey } from './taskSorts';

export const tasksListSortStore = createPersistedSortStore('tasks.listSortOrders.v1');

/** The order that was last chosen for the list with exactly these filters. */
export const useTaskListSort = (filters: TaskListFilters) =>
  tasksListSortStore.useSort(getTaskSortScopeKey(filters), getTaskSortOptions(filters));
