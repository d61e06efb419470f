import type { AnyRow } from '../../store/anyRow.ts';

const WEEK = ['saturday', 'sunday', 'monday', 'tuesday', 'wednesday', 'thursday', 'friday'];
const FIRST_SATURDAY = new Date(Date.UTC(2000, 0, 1));

const weekday = new Intl.DateTimeFormat('ar-SY', { weekday: 'long', timeZone: 'UTC' });
const time = new Intl.DateTimeFormat('ar-SY', { timeStyle: 'short', timeZone: 'UTC' });
const list = new Intl.ListFormat('ar');

const momentOf = (day: number, clock: unknown = '') => {
  const [hours, minutes] = String(clock).split(':').map(Number);
  const moment = new Date(FIRST_SATURDAY);
  moment.setUTCDate(1 + day);
  moment.setUTCHours(hours || 0, minutes || 0);
  return moment;
};

/** The last minute of a day stands for midnight, which the end of a period can't store. */
const describePeriod = (day: number, { starts_at, ends_at }: AnyRow) => {
  const start = momentOf(day, starts_at);
  if (!String(ends_at).startsWith('23:59')) return time.formatRange(start, momentOf(day, ends_at));
  return String(starts_at).startsWith('00:00') ? 'طوال اليوم' : `${time.format(start)} – منتصف الليل`;
};

/**
 * A week of working hours in words; days with the same hours are told together.
 *
 *     describeHours(rows) // "السبت والأحد ٨:٠٠ ص – ١٢:٠٠ م و٤:٠٠–٨:٠٠ م، الجمعة ١٠:٠٠ ص – ٢:٠٠ م"
 */
export const describeHours = (rows: readonly AnyRow[]): string => {
  const daysByHours = new Map<string, string[]>();
  for (const [index, day] of WEEK.entries()) {
    const periods = rows
      .filter(({ day_of_week }) => day_of_week === day)
      .toSorted((a, b) => (String(a.starts_at) < String(b.starts_at) ? -1 : 1))
      .map((period) => describePeriod(index, period));
    if (periods.length === 0) continue;
    const hours = list.format(periods);
    daysByHours.set(hours, [...(daysByHours.get(hours) ?? []), weekday.format(momentOf(index))]);
  }
  return [...daysByHours].map(([hours, days]) => `${list.format(days)} ${hours}`).join('، ');
};
