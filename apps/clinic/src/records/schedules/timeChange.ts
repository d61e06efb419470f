import { contiguousDayAxis, resolveSpanDates } from '#/components/calendar/dayAxis';
import { beginAt, dateRangeToDayTimeSpan } from '#/components/calendar/dayTime';

/** The start and end of an item in the calendar. */
export type Times = { startDate: Date; endDate: Date };

/** A change by dragging in the calendar: the whole item is moved, or one of its edges. */
export type TimeChange = { part: 'all' | 'start' | 'end'; to: Date };

/** Undoes a change; fails if the times were changed again since. */
export type TakeBack = () => Promise<void>;

export const CHANGED_SINCE_ERROR = 'غُيّر الوقت مرة أخرى في هذه الأثناء، وبقي كما هو الآن.';

export const isSameTimes = (one: Times, other: Times) =>
  one.startDate.getTime() === other.startDate.getTime() && one.endDate.getTime() === other.endDate.getTime();

/** Moves an item. It keeps its length as clocks show it, even if they are changed in between. */
const beginOn = ({ startDate, endDate }: Times, to: Date): Times => {
  const axis = contiguousDayAxis(to, 1);
  const former = dateRangeToDayTimeSpan(axis.rangeStart, startDate, endDate);
  return resolveSpanDates(axis, beginAt(former, dateRangeToDayTimeSpan(axis.rangeStart, to, to).start));
};

const hasLength = ({ startDate, endDate }: Times) => endDate > startDate;

/** Applies a change to stored times; null if nothing would be left of them. A task has no length, but can be moved. */
export const changeTimes = (times: Times, { part, to }: TimeChange): Times | null => {
  const changed = part === 'all' ? beginOn(times, to) : { ...times, [part === 'start' ? 'startDate' : 'endDate']: to };
  return hasLength(changed) || (part === 'all' && !hasLength(times)) ? changed : null;
};
