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

/** Sorts items by chair, so that a chair's appointments stand together; items without a chair come first. */
export const compareTimeBlocksByChair = (one: CalendarItemSpan, other: CalendarItemSpan) =>
  compareTexts(chairOf(one), chairOf(other)) ||
  minuteOfDay(one.start) - minuteOfDay(other.start) ||
  compareTexts(one.id ?? '', other.id ?? '');

const isCancelledItem = (span: CalendarItemSpan) => isAppointmentItem(span) && isCancelled(span.meta ?? {});

/** Whether an item is a time in which the whole clinic is closed. */
export const isClosure = ({ meta }: CalendarItemSpan) =>
  meta?.type === 'member-blocked' && meta.assigned_organization_member_id === null;

/** The rules by which overlapping items are arranged. */
export const calendarLaneRules: LaneRules<CalendarItemMeta> = {
  isAllDay: isAllDayCalendarItem,
  // Without lanes for each doctor, one doctor's absence in the background would look like a closure of the clinic.
  isBackdrop: (span, hasFixedLanes) => (hasFixedLanes ? span.meta?.type === 'member-blocked' : isClosure(span)),
  isBehind: isCancelledItem,
  compare: compareTimeBlocksByChair,
  minHeight: ({ meta }) => (meta?.type === 'task' ? TASK_BLOCK_MIN_HEIGHT : 0),
};
