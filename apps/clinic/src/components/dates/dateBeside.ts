import type { Weekday } from '#/library/locale/getWeekStartsOn';
import type { PlainDate } from '#/utils/plainDates';

/** What a page of the calendar consists of. */
export type CalendarView = 'days' | 'months' | 'years';

const YEARS_PER_PAGE = 15;
/** The years on the same page of the calendar. */
export const yearsBeside = (year: number) =>
  Array.from({ length: YEARS_PER_PAGE }, (_, index) => year - (year % YEARS_PER_PAGE) + index);

const columns = { days: 7, months: 3, years: 3 };
const pages = { days: { months: 1 }, months: { years: 1 }, years: { years: YEARS_PER_PAGE } };

type Press = { key: string; shiftKey?: boolean };

/** The date to which a key moves from another in a right-to-left calendar; undefined for keys that don't move. */
export const dateBeside = (
  date: PlainDate,
  { key, shiftKey }: Press,
  view: CalendarView,
  weekStartsOn: Weekday,
): PlainDate | undefined => {
  const column = {
    days: (date.dayOfWeek - weekStartsOn + 7) % 7,
    months: (date.month - 1) % columns.months,
    years: date.year % columns.years,
  }[view];
  const page = view === 'days' && shiftKey ? { years: 1 } : pages[view];
  const goals: Record<string, () => PlainDate> = {
    ArrowLeft: () => date.add({ [view]: 1 }),
    ArrowRight: () => date.subtract({ [view]: 1 }),
    ArrowDown: () => date.add({ [view]: columns[view] }),
    ArrowUp: () => date.subtract({ [view]: columns[view] }),
    Home: () => date.subtract({ [view]: column }),
    End: () => date.add({ [view]: columns[view] - 1 - column }),
    PageDown: () => date.add(page),
    PageUp: () => date.subtract(page),
  };
  return goals[key]?.();
};
