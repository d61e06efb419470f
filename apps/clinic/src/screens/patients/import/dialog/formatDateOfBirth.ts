import type { LocaleFormatters } from '#/library/locale/createLocaleFormatters';
import { plainDateFromStored, plainDateToDate } from '#/utils/plainDates';

/** Null where there is none, and where no calendar has that day. */
export const formatDateOfBirth = (
  locale: Pick<LocaleFormatters, 'regularFormatter'>,
  dateOfBirth: string | undefined,
) => {
  const day = plainDateFromStored(dateOfBirth);
  return day && locale.regularFormatter.format(plainDateToDate(day));
};
