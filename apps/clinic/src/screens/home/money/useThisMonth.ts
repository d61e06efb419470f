import { useMemo } from 'react';
import { useToday } from '#/components/dates/useToday';
import { useLocale } from '#/library/locale/LocaleProvider';
import { plainDateToDate } from '#/utils/plainDates';

/** The current month, in local time. */
export const useThisMonth = () => {
  const { timeZone } = useLocale();
  const today = useToday();
  const firstDay = today.with({ day: 1 });
  const key = `${firstDay} ${timeZone}`;
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key holds all that the month depends on
  const month = useMemo(() => {
    const start = plainDateToDate(firstDay);
    const end = new Date(plainDateToDate(firstDay.add({ months: 1 })).getTime() - 1);
    return { firstDay, start, end };
  }, [key]);
  return { ...month, today };
};
