/*
 * Turns a period into a label in the reader's locale. The type picks the formatter, with days and
 * weeks sharing one, and a period without both bounds is labelled as all time.
 */
import { formatRangeSafe } from '#/library/locale/formatRangeSafe';
import { useLocale } from '#/library/locale/LocaleProvider';
import { noonOf } from '#/utils/plainDates';
import type { PeriodRange } from './periodRanges';

/** A period as people call it: "كانون الأول ٢٠٢٦". */
export const usePeriodLabel = ({ type, start, end }: PeriodRange): string => {
  const { yearFormatter, monthYearFormatter, regularFormatter } = useLocale();
  if (type === 'all' || !start || !end) return 'كل الوقت';
  const formatter = type === 'year' ? yearFormatter : type === 'month' ? monthYearFormatter : regularFormatter;
  return formatRangeSafe(formatter, noonOf(start), noonOf(end));
};
