import { minuteOfDay } from '#/components/calendar/dayTime';
import type { LaneRules } from '#/components/calendar/weekView.types';
import {
  type CalendarItemMeta,
  type CalendarItemSpan,
  isCancelled,
  TASK_BLOCK_MIN_HEIGHT,
} from '#/records/appointments/block/calendarItem';
import { isAllDayCalendarItem, isAppointmentItem } from './calendarItemKinds';

const chairOf = (span: CalendarItemSpan) => (isAppointmentItem(span) && span.meta?.assigned_chair_id) || '';
const compareTexts = (one: string, other: string) => Number(one > other) - Number(one < other);

/** The appointments of a chair stand together; what has none comes first. */
export const compareTimeBlocksByChair = (one: CalendarItemSpan, other: CalendarItemSpan) =>
  compareTexts(chairOf(one), chairOf(other)) ||
  minuteOfDay(one.start) - minuteOfDay(other.start) ||
  compareTexts(one.id ?? '', other.id ?? '');

const isCancelledItem = (span: CalendarItemSpan) => isAppointmentItem(span) && isCancelled(span.meta ?? {});

/** The whole clinic is closed: that is nobody's in particular. */
export const isClosure = ({ meta }: CalendarItemSpan) =>
  meta?.type === 'member-blocked' && meta.assigned_organization_member_id === null;

/** How the clinic's items stand side by side. */
export const calendarLaneRules: LaneRules<CalendarItemMeta> = {
  isAllDay: isAllDayCalendarItem,
  // Among several doctors' appointments, one's absence must not look like everybody's.
  isBackdrop: (span, hasFixedLanes) => (hasFixedLanes ? span.meta?.type === 'member-blocked' : isClosure(span)),
  isBehind: isCancelledItem,
  compare: compareTimeBlocksByChair,
  minHeight: ({ meta }) => (meta?.type === 'task' ? TASK_BLOCK_MIN_HEIGHT : 0),
};
