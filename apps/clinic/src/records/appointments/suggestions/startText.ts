import type { LocaleFormatters } from '#/library/locale/createLocaleFormatters';
import { needsYear } from '#/utils/needsYear';
import type { SuggestionMode } from '../scheduling/schedulingContext';

/**
 * "الأربعاء ٣٠ ك١، ١٢:٣٠ م", or the part of it that the mode suggests. `seenFrom` is the day from which it is read:
 * the year is written only far from it.
 */
export const startText = (
  { hourMinuteFormatter, chipDateFormatterOf }: LocaleFormatters,
  { start, mode, seenFrom = Date.now() }: { start: number; mode: SuggestionMode; seenFrom?: Date | number },
) => {
  if (mode === 'times') return hourMinuteFormatter.format(start);
  return chipDateFormatterOf({ withYear: needsYear(start, seenFrom), withTime: mode === 'datetimes' })
    .format(start)
    .replace('،', '');
};
