import { fromRightToLeft } from '../../library/locale/formatRangeSafe';
import {
  formatClockTimeCached,
  formatTimeOfDayCached,
  formatTimeOfDayRangeCached,
  minuteOfClock,
} from '../../library/locale/timeOfDayTexts';
import type { DayTime, DayTimeRange } from './dayTime';

/** Any day without a change of the clocks: only the time of day is written. */
const clockOf = ({ day, hours, minutes }: DayTime) => new Date(2000, 0, 1 + day, hours, minutes);

export const timeTextOf = (time: DayTime, formatter: Intl.DateTimeFormat) =>
  formatTimeOfDayCached(formatter, clockOf(time));

/** Without the half of the day. It stands where there is little room. */
export const clockTextOf = (time: DayTime, formatter: Intl.DateTimeFormat) =>
  formatClockTimeCached(formatter, minuteOfClock(clockOf(time)));

/** The same from one time to another. */
export const clockRangeTextOf = ({ start, end }: DayTimeRange, formatter: Intl.DateTimeFormat) =>
  `${clockTextOf(start, formatter)} – ${clockTextOf(end, formatter)}`;

/** Over midnight only the times, too: a formatter would add the dates, and here those are of no real day. */
export const rangeTextOf = ({ start, end }: DayTimeRange, formatter: Intl.DateTimeFormat) =>
  start.day === end.day
    ? formatTimeOfDayRangeCached(formatter, clockOf(start), clockOf(end))
    : fromRightToLeft(`${timeTextOf(start, formatter)} – ${timeTextOf(end, formatter)}`);
