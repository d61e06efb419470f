/*
 * Decides which orders a task list offers, which of them applies, and under which key a choice is
 * remembered. The offered list depends on the status filter and on whether the manual order is
 * allowed. A selection is resolved against that same list, so 'manual' gives way to the default
 * where it isn't offered.
 */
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

/**
 * The Record type demands a label for every key, so a new key without one doesn't compile.
 */
export const TASK_SORT_LABELS: Readonly<Record<TaskSortKey, string>> = {
  incompleteFirst: 'غير المكتملة أولًا',
  manual: 'الترتيب اليدوي',
  dueSoonest: 'الأقرب وجوبًا أولًا',
  recentlyAdded: 'الأحدث إضافةً أولًا',
  oldestAdded: 'الأقدم إضافةً أولًا',
  recentlyCompleted: 'الأحدث إنجازًا أولًا',
};

type SortFilters = Pick<TaskListFilters, 'status'>;
type Options = { includeManual?: boolean };

/**
 * Only these two depend on the status: 'completed' starts with `recentlyCompleted`, any other
 * status with `dueSoonest`, which thereby becomes the default.
 */
const firstOptions = (status: TaskListFilters['status']): readonly TaskSortKey[] =>
  status === 'completed' ? ['recentlyCompleted', 'dueSoonest'] : ['dueSoonest', 'incompleteFirst'];

/** The orders that suit the filters; the first is the default. */
export const getTaskSortOptions = (
  { status }: SortFilters,
  { includeManual = false }: Options = {},
): readonly TaskSortKey[] => [
  ...firstOptions(status),
  'recentlyAdded',
  'oldestAdded',
  ...(includeManual ? (['manual'] as const) : []),
];

export const resolveTaskSort = (
  filters: SortFilters,
  selection: SortSelection<TaskSortKey> | null | undefined,
  options?: Options,
) => resolveSort(getTaskSortOptions(filters, options), selection);

/** The key under which the order for exactly these filters is remembered. Those that are switched off don't count. */
export const getTaskSortScopeKey = (filters: TaskListFilters) =>
  getSortScopeKey(Object.fromEntries(Object.entries(filters).filter(([, value]) => value !== false)));
