import { contiguousDayAxis, resolveSpanDates } from '#/components/calendar/dayAxis';
import { beginAt, dateRangeToDayTimeSpan } from '#/components/calendar/dayTime';

/** From when to when something lasts. */
export type Times = { startDate: Date; endDate: Date };

/** What a hand does to something in the calendar: it takes all of it elsewhere, or pulls one of its edges. */
export type TimeChange = { part: 'all' | 'start' | 'end'; to: Date };

/** Puts back what was changed; fails if it was changed again since. */
export type TakeBack = () => Promise<void>;

export const CHANGED_SINCE_ERROR = 'غُيّر الوقت مرة أخرى في هذه الأثناء، وبقي كما هو الآن.';

export const isSameTimes = (one: Times, other: Times) =>
  one.startDate.getTime() === other.startDate.getTime() && one.endDate.getTime() === other.endDate.getTime();

/** By the clocks on the wall it lasts as long as before. */
const beginOn = ({ startDate, endDate }: Times, to: Date): Times => {
  const axis = contiguousDayAxis(to, 1);
  const former = dateRangeToDayTimeSpan(axis.rangeStart, startDate, endDate);
  return resolveSpanDates(axis, beginAt(former, dateRangeToDayTimeSpan(axis.rangeStart, to, to).start));
};

const hasLength = ({ startDate, endDate }: Times) => endDate > startDate;

/** What becomes of stored times; null if nothing would be left of them. A task has no length, and is moved all the same. */
export const changeTimes = (times: Times, { part, to }: TimeChange): Times | null => {
  const changed = part === 'all' ? beginOn(times, to) : { ...times, [part === 'start' ? 'startDate' : 'endDate']: to };
  return hasLength(changed) || (part === 'all' && !hasLength(times)) ? changed : null;
};
