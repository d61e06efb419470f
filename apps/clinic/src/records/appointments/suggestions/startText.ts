import type { LocaleFormatters } from '#/library/locale/createLocaleFormatters';
import type { SuggestionMode } from '../scheduling/schedulingContext';

/** "الأربعاء ٣٠ ك١ ٢٠٢٧، ١٢:٣٠ م": of that, what is offered; and the year only where it is another one. */
export const startText = (
  { hourMinuteFormatter, chipDateFormatterOf }: LocaleFormatters,
  { start, mode, currentYear }: { start: number; mode: SuggestionMode; currentYear: number },
) => {
  if (mode === 'times') return hourMinuteFormatter.format(start);
  const withYear = new Date(start).getFullYear() !== currentYear;
  return chipDateFormatterOf({ withYear, withTime: mode === 'datetimes' })
    .format(start)
    .replace('،', '');
};
