/** Browsers keep the formatter behind `toLocaleString`; making one takes as long as writing fifty counts. */
export const formatCountAr = (count: number, locale: string) => Math.round(count).toLocaleString(locale);

type Nouns = { one: string; two: string; few: string; many: string };

/** One and two are said by the word alone; above ten, the word no longer changes. */
export const countNounAr = (
  count: number,
  { one, two, few, many }: Nouns,
  format: (count: number) => string = String,
) => {
  if (count === 1) return one;
  return count === 2 ? two : `${format(count)} ${count <= 10 ? few : many}`;
};

const DAYS = { one: 'يوم واحد', two: 'يومين', few: 'أيام', many: 'يومًا' };
const SECONDS = { one: 'ثانية واحدة', two: 'ثانيتين', few: 'ثوانٍ', many: 'ثانية' };

export const formatDaysAr = (days: number, locale: string) =>
  days <= 0 ? 'أقل من يوم' : countNounAr(days, DAYS, (count) => formatCountAr(count, locale));

export const formatSecondsAr = (seconds: number, locale: string) =>
  countNounAr(Math.max(1, seconds), SECONDS, (count) => formatCountAr(count, locale));

export const formatDeletionDateAr = (date: Date | number, locale: string) =>
  new Intl.DateTimeFormat(locale, { year: 'numeric', month: 'long', day: 'numeric' }).format(date);
