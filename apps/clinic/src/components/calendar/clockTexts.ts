import { fromRightToLeft } from '#/library/locale/formatRangeSafe';
import {
  formatClockTimeCached,
  formatTimeOfDayCached,
  formatTimeOfDayRangeCached,
} from '#/library/locale/timeOfDayTexts';
import { absoluteMinute, type DayTime, type DayTimeRange, MINUTES_OF_DAY } from './dayTime';

const dayOf = (time: DayTime) => Math.floor(absoluteMinute(time) / MINUTES_OF_DAY);
const clockOf = (time: DayTime) => absoluteMinute(time) - dayOf(time) * MINUTES_OF_DAY;

/** All of these take the locale's `clockFormatter`. */
export const timeTextOf = (time: DayTime, formatter: Intl.DateTimeFormat) =>
  formatTimeOfDayCached(formatter, clockOf(time));

/** Without the half of the day. It stands where there is little room. */
export const clockTextOf = (time: DayTime, formatter: Intl.DateTimeFormat) =>
  formatClockTimeCached(formatter, clockOf(time));

/** The same from one time to another. */
export const clockRangeTextOf = ({ start, end }: DayTimeRange, formatter: Intl.DateTimeFormat) =>
  `${clockTextOf(start, formatter)} – ${clockTextOf(end, formatter)}`;

/** Over midnight only the times, too: a formatter would add the dates, and here those are of no real day. */
export const rangeTextOf = ({ start, end }: DayTimeRange, formatter: Intl.DateTimeFormat) =>
  dayOf(start) === dayOf(end)
    ? formatTimeOfDayRangeCached(formatter, clockOf(start), clockOf(end))
    : fromRightToLeft(`${timeTextOf(start, formatter)} – ${timeTextOf(end, formatter)}`);
