/*
 * Gives the Arabic wording for unassigned tasks and the list's filters; the types make a filter
 * value without a label a compile error.
 */
import type { TaskListFilters } from '../filters/taskListFilters';

export const UNASSIGNED_LABEL = 'غير معيّنة';

export const TASK_STATUS_LABELS = {
  open: 'غير المكتملة',
  completed: 'المكتملة',
  overdue: 'المتأخرة',
} satisfies Record<NonNullable<TaskListFilters['status']> | 'overdue', string>;

export const TASK_DUE_LABELS: Record<NonNullable<TaskListFilters['due']>, string> = {
  today: 'اليوم',
  thisWeek: 'هذا الأسبوع',
  nextWeek: 'الأسبوع القادم',
};
