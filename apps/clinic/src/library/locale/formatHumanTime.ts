import { MINUTE_MS } from '@quorvelane/domain/durations';
import { differenceInCalendarDays } from 'date-fns';
import { memoize } from '#/utils/memoize';
import { needsYear } from '#/utils/needsYear';
import { timeZone$ } from './deviceLocale';

const relativeOf = memoize((locale: string) => new Intl.RelativeTimeFormat(locale, { numeric: 'auto' }));
/** A formatter keeps the time zone in which it was made, so a device that travels needs another one. */
const dayOf = memoize(
  (locale: string, withYear: boolean, _deviceZone: string | null) =>
    new Intl.DateTimeFormat(locale, { day: 'numeric', month: 'long', ...(withYear && { year: 'numeric' }) }),
);

/** When something happened, as people say it: "قبل ٢٠ دقيقة", "أمس، ٤:٣٠ م", "٣ أيار، ٤:٣٠ م". */
export const formatHumanTime = (
  instant: Date,
  now: Date,
  hourMinuteFormatter: Pick<Intl.DateTimeFormat, 'format'>,
  locale: string,
): string => {
  const relative = relativeOf(locale);
  const minutes = Math.floor((now.getTime() - instant.getTime()) / MINUTE_MS);
  // Another clock may be ahead of this one.
  if (minutes < 1) return relative.format(0, 'second');
  if (minutes < 60) return relative.format(-minutes, 'minute');
  const days = differenceInCalendarDays(now, instant);
  if (days === 0) return relative.format(-Math.floor(minutes / 60), 'hour');
  const dayFormatter = dayOf(locale, needsYear(instant, now), timeZone$.peek());
  const day = days === 1 ? relative.format(-1, 'day') : dayFormatter.format(instant);
  return `${day}، ${hourMinuteFormatter.format(instant)}`;
};
