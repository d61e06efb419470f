/*
 * Holds the Arabic labels of the sort keys and groupings, in a full and a short form; the `Record`
 * types make the type checker demand a label in each table when a key is added.
 */
import type { GroupBy } from './buildRows';
import type { SortKey } from './sortDocuments';

export const SORT_LABELS: Record<SortKey, string> = {
  updated: 'الأحدث تعديلاً',
  created: 'الأحدث إضافةً',
  taken: 'تاريخ الالتقاط',
  name: 'الاسم',
  size: 'الحجم',
};

/** For narrow toolbars. */
export const SORT_LABELS_SHORT: Record<SortKey, string> = {
  updated: 'تعديلاً',
  created: 'إضافةً',
  taken: 'الالتقاط',
  name: 'الاسم',
  size: 'الحجم',
};

export const GROUP_LABELS: Record<GroupBy, string> = {
  none: 'بدون تجميع',
  type: 'حسب النوع',
  date: 'حسب التاريخ',
  treatment: 'حسب المعالجة',
};

/** For narrow toolbars. */
export const GROUP_LABELS_SHORT: Record<GroupBy, string> = {
  none: 'بدون',
  type: 'النوع',
  date: 'التاريخ',
  treatment: 'المعالجة',
};
