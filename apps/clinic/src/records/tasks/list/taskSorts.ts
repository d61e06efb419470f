import { getSortScopeKey, resolveSort, type SortSelection } from '#/library/lists/sorting/sortSelections';
import type { TaskListFilters } from '../filters/taskListFilters';

export const TASK_SORT_KEYS = [
  'incompleteFirst',
  'manual',
  'dueSoonest',
  'recentlyAdded',
  'oldestAdded',
  'recentlyCompleted',
] as const;
export type TaskSortKey = (typeof TASK_SORT_KEYS)[number];

export const TASK_SORT_LABELS: Readonly<Record<TaskSortKey, string>> = {
  incompleteFirst: 'غير المكتملة أولًا',
  manual: 'الترتيب اليدوي',
  dueSoonest: 'الأقرب وجوبًا أولًا',
  recentlyAdded: 'الأحدث إضافةً أولًا',
  oldestAdded: 'الأقدم إضافةً أولًا',
  recentlyCompleted: 'الأحدث إنجازًا أولًا',
};

type SortFilters = Pick<TaskListFilters, 'status' | 'due'>;
type Options = { includeManual?: boolean };

const firstOptions = ({ status, due }: SortFilters): readonly TaskSortKey[] => {
  if (status === 'completed') return ['recentlyCompleted', 'dueSoonest'];
  return due ? ['dueSoonest', 'incompleteFirst'] : ['incompleteFirst', 'dueSoonest'];
};

/** The orders that suit what is shown; the first is the usual one. */
export const getTaskSortOptions = (
  filters: SortFilters,
  { includeManual = false }: Options = {},
): readonly TaskSortKey[] => [
  ...firstOptions(filters),
  'recentlyAdded',
  'oldestAdded',
  ...(includeManual ? (['manual'] as const) : []),
];

export const resolveTaskSort = (
  filters: SortFilters,
  selection: SortSelection<TaskSortKey> | null | undefined,
  options?: Options,
) => resolveSort(getTaskSortOptions(filters, options), selection);

/** An order is remembered for just these filters; a switch that is off is none. */
export const getTaskSortScopeKey = (filters: TaskListFilters) =>
  getSortScopeKey(Object.fromEntries(Object.entries(filters).filter(([, value]) => value !== false)));
