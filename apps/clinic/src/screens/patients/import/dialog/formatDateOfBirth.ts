import type { LocaleFormatters } from '#/library/locale/createLocaleFormatters';
import { plainDateFromStored, plainDateToDate } from '#/utils/plainDates';

/** Null without a date, and for one that doesn't exist, as the 31st of February. */
export const formatDateOfBirth = (
  locale: Pick<LocaleFormatters, 'regularFormatter'>,
  dateOfBirth: string | undefined,
) => {
  const day = plainDateFromStored(dateOfBirth);
  return day && locale.regularFormatter.format(plainDateToDate(day));
};
