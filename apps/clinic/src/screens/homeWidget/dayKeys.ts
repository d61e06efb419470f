import { toPlainDate } from '#/utils/plainDates';

/** The date of a moment in local time, as in "2026-12-24". Such keys can be compared as strings. */
export const localDayKey = (date: Date) => toPlainDate(date).toString();

/** The midnight at which that day begins in local time. */
export const dayKeyToLocalDate = (dayKey: string) => {
  const [year = 0, month = 1, day = 1] = dayKey.split('-').map(Number);
  return new Date(year, month - 1, day);
};
