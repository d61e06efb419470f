import { useCallback } from 'react';
import { needsYear } from '#/utils/needsYear';
import { useLocale } from './LocaleProvider';

type Parts = { withWeekday?: boolean; withTime?: boolean };

/**
 * Writes a day as lists, headings and sentences have it, with its year only where it is unclear without: "٢٢ كانون
 * الأول", "الثلاثاء ٢٢ كانون الأول", "٢٢ كانون الأول ٢٠٢٥، ٣:٣٠ م". Empty for what is no date.
 */
export const useShortDate = () => {
  const locale = useLocale();
  return useCallback(
    (moment: string | number | Date | null | undefined, { withWeekday = false, withTime = false }: Parts = {}) => {
      const date = new Date(moment ?? Number.NaN);
      if (Number.isNaN(date.getTime())) return '';
      const day = (needsYear(date, new Date()) ? locale.regularFormatter : locale.dayMonthFormatter).format(date);
      const named = withWeekday ? `${locale.dayFormatter.format(date)} ${day}` : day;
      return withTime ? `${named}، ${locale.hourMinuteFormatter.format(date)}` : named;
    },
    [locale],
  );
};
