import { fromRightToLeft } from '#/library/locale/formatRangeSafe';
import {
  formatClockTimeCached,
  formatTimeOfDayCached,
  formatTimeOfDayRangeCached,
} from '#/library/locale/timeOfDayTexts';
import { absoluteMinute, type DayTime, type DayTimeRange, MINUTES_OF_DAY } from './dayTime';

const dayOf = (time: DayTime) => Math.floor(absoluteMinute(time) / MINUTES_OF_DAY);
const clockOf = (time: DayTime) => absoluteMinute(time) - dayOf(time) * MINUTES_OF_DAY;

/** `formatter` is the locale's `clockFormatter`, here and below. */
export const timeTextOf = (time: DayTime, formatter: Intl.DateTimeFormat) =>
  formatTimeOfDayCached(formatter, clockOf(time));

/** The time without "am" or "pm", for places with little room. */
export const clockTextOf = (time: DayTime, formatter: Intl.DateTimeFormat) =>
  formatClockTimeCached(formatter, clockOf(time));

export const clockRangeTextOf = ({ start, end }: DayTimeRange, formatter: Intl.DateTimeFormat) =>
  `${clockTextOf(start, formatter)} – ${clockTextOf(end, formatter)}`;

/** A range over midnight is joined by hand: a formatter would add the dates, and those here are no real ones. */
export const rangeTextOf = ({ start, end }: DayTimeRange, formatter: Intl.DateTimeFormat) =>
  dayOf(start) === dayOf(end)
    ? formatTimeOfDayRangeCached(formatter, clockOf(start), clockOf(end))
    : fromRightToLeft(`${timeTextOf(start, formatter)} – ${timeTextOf(end, formatter)}`);
