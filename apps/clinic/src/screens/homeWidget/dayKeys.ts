import { toPlainDate } from '#/utils/plainDates';

/** The date of a moment by the device's calendar, as "2026-12-24". Such keys compare as texts. */
export const localDayKey = (date: Date) => toPlainDate(date).toString();

/** The midnight with which that day begins here. */
export const dayKeyToLocalDate = (dayKey: string) => {
  const [year = 0, month = 1, day = 1] = dayKey.split('-').map(Number);
  return new Date(year, month - 1, day);
};
