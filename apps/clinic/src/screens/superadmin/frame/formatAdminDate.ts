import { remember } from '#/utils/remember';

type Moment = Date | string | null | undefined;

const daysOf = remember(
  (locale: string) => new Intl.DateTimeFormat(locale, { year: 'numeric', month: 'long', day: 'numeric' }),
);
const timesOf = remember(
  (locale: string) => new Intl.DateTimeFormat(locale, { dateStyle: 'medium', timeStyle: 'short' }),
);

const write = (formatter: Intl.DateTimeFormat, value: Moment): string | null => {
  const moment = new Date(value ?? Number.NaN);
  return Number.isNaN(moment.getTime()) ? null : formatter.format(moment);
};

/** "٣ تشرين الأول ٢٠٢٦"; null for what is no date. */
export const formatAdminDate = (value: Moment, locale: string) => write(daysOf(locale), value);

/** The same with its time, in short: "٠٣/١٠/٢٠٢٦، ٩:٤٠ ص". */
export const formatAdminDateTime = (value: Moment, locale: string) => write(timesOf(locale), value);
