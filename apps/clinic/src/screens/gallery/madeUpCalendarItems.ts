/*
 * Holds made-up calendar items for the gallery: appointments in their various states, plus one or
 * more of each other kind. Appointments are computed from a given moment, because their state
 * depends on how their times relate to it; the others are constants. Variants are made by
 * spreading a base item and overriding a few fields, so a change to a base reaches its variants
 * too.
 */
import { HOUR_MS } from '@quorvelane/domain/durations';
import {
  type AppointmentItemMeta,
  BLOCKED_BLOCK_COLOR,
  type BlockedItemMeta,
  type CalendarItemMeta,
  type LocalEventItemMeta,
  type RemoteEventItemMeta,
  TASK_BLOCK_COLOR,
  type TaskItemMeta,
} from '#/records/appointments/block/calendarItem';

/**
 * The key "rana" is the id that TASK, LEAVE and REMOTE refer to.
 */
export const DOCTORS = new Map([['rana', 'رنا الحلبي']]);
/**
 * Has no times or status of its own; visitsAt adds them.
 */
export const SAMER: AppointmentItemMeta = {
  color: '#0891b2',
  patient_profile: { first_name: 'سامر', last_name: 'حدّاد' },
  treatment_type: { id: 'crown', name: 'تاج زيركون' },
};

/** An appointment in each state that it can have at a moment: coming, late, waiting and so on. */
export const visitsAt = (now: number): readonly AppointmentItemMeta[] => {
  // Offsets are in hours and may be negative or fractional: at(0.5) is 30 minutes after now,
  // at(-1) an hour before it.
  const at = (hours: number) => new Date(now + hours * HOUR_MS).toISOString();
  // Began an hour ago and ends in an hour, so it is under way at the given moment.
  const running = { ...SAMER, starts_at: at(-1), ends_at: at(1) };
  // The first moves only the start, so it runs from half an hour to an hour after now. The fourth
  // is still checked in although its time ended three hours ago.
  return [
    { ...running, starts_at: at(0.5) },
    running,
    { ...running, status: 'checked_in' },
    { ...running, status: 'checked_in', starts_at: at(-4), ends_at: at(-3) },
    { ...running, status: 'completed' },
    { ...running, status: 'no_show' },
    { ...running, status: 'cancelled' },
  ];
};

/**
 * Open and without a due date. OTHERS adds a completed copy, which needs its own id to stay
 * distinct.
 */
export const TASK: TaskItemMeta = {
  type: 'task',
  id: 'call',
  description: 'الاتصال بمخبر النور',
  notes: null,
  completed_at: null,
  due_at: null,
  due_date: null,
  due_is_all_day: true,
  assigned_organization_member_id: null,
  assigned_doctor_user_id: 'rana',
  color: TASK_BLOCK_COLOR,
};
/**
 * Belongs to one member; the copy in OTHERS clears the member id and so is tied to nobody.
 */
export const LEAVE: BlockedItemMeta = {
  type: 'member-blocked',
  id: 'leave',
  assigned_organization_member_id: 'rana',
  assigned_doctor_user_id: 'rana',
  assignee_name: 'رنا الحلبي',
  starts_at: null,
  ends_at: null,
  start_date: null,
  reason: 'إجازة',
  is_all_day: true,
  color: BLOCKED_BLOCK_COLOR,
};
export const REMOTE: RemoteEventItemMeta = {
  type: 'calendar-event-remote',
  id: 'fair',
  user_id: 'rana',
  user_external_calendar_id: null,
  title: 'معرض الأجهزة',
  status: null,
  is_all_day: true,
};
/**
 * Title and colour stand on the item itself; the nested event leaves both null and has both dates
 * at the epoch, so they say nothing about a real day.
 */
export const LOCAL: LocalEventItemMeta = {
  type: 'calendar-event-local',
  title: 'مكالمة المورّد',
  notes: null,
  calendarId: 'phone',
  color: '#7c3aed',
  is_all_day: true,
  localEvent: {
    id: 'call',
    calendarId: 'phone',
    title: null,
    notes: null,
    startDate: new Date(0),
    endDate: new Date(0),
    allDay: true,
    color: null,
  },
};

/** Items of each kind except appointments. */
export const OTHERS: readonly CalendarItemMeta[] = [
  TASK,
  { ...TASK, id: 'done', completed_at: '2026-12-22T08:00:00Z' },
  LEAVE,
  { ...LEAVE, id: 'closed', assigned_organization_member_id: null, reason: 'عيد الميلاد' },
  REMOTE,
  LOCAL,
  { type: 'calendar-event-hybrid', color: LOCAL.color, local: LOCAL, remote: REMOTE },
];
