import { isSameYear } from 'date-fns';
import { useLocale } from './LocaleProvider';

/** Writes a day, with its year only where it is not this one. */
export const useShortDate = () => {
  const { dayMonthFormatter, regularFormatter } = useLocale();
  return (moment: string) =>
    (isSameYear(moment, new Date()) ? dayMonthFormatter : regularFormatter).format(new Date(moment));
};
