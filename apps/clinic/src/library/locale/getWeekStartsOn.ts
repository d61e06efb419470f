/** 0 is Sunday. */
export type Weekday = 0 | 1 | 2 | 3 | 4 | 5 | 6;

type WeekInfo = { firstDay: number };
type LocaleWithWeek = Intl.Locale & { getWeekInfo?(): WeekInfo; weekInfo?: WeekInfo };

/** For phones, whose engine doesn't know how weeks begin: countries of the region where they don't begin on Monday. */
const SATURDAY = ['AF', 'BH', 'DJ', 'DZ', 'EG', 'IQ', 'IR', 'JO', 'KW', 'LY', 'OM', 'QA', 'SD', 'SY'];
const SUNDAY = ['SA', 'US', 'YE'];

/** The first day of a week where this locale is spoken. */
export const getWeekStartsOn = (tag: string): Weekday => {
  const locale: LocaleWithWeek = new Intl.Locale(tag);
  const info = locale.getWeekInfo?.() ?? locale.weekInfo;
  if (info) return (info.firstDay % 7) as Weekday;
  const region = locale.region ?? '';
  if (SATURDAY.includes(region)) return 6;
  return SUNDAY.includes(region) ? 0 : 1;
};
