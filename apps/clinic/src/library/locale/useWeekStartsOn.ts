import { getWeekStartsOn } from './getWeekStartsOn';
import { useLocale } from './LocaleProvider';

/** The day with which the clinic's weeks begin. */
export const useWeekStartsOn = () => getWeekStartsOn(useLocale().locale);
