import type { LocaleFormatters } from '#/library/locale/createLocaleFormatters';
import type { SuggestionMode } from '../scheduling/schedulingContext';

/**
 * "الأربعاء ٣٠ ك١ ٢٠٢٧، ١٢:٣٠ م", or the part of it that the mode suggests. The year is written only if it isn't the
 * current one.
 */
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
