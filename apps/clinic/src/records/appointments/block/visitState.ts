import { APPOINTMENT_STATUS_BADGE_LABELS, isStatusBadgeVisible } from '../appointmentStatus';
import { stageOf } from '../visitStage';
import { type CalendarItemMeta, isAppointment, isCancelled } from './calendarItem';

/** What a block tells of an appointment that has begun, or whose patient is there already. */
export type VisitState = 'waiting' | 'late' | 'came' | 'completed' | 'missed';

export const VISIT_STATE_LABELS: Readonly<Record<VisitState, string>> = {
  waiting: APPOINTMENT_STATUS_BADGE_LABELS.checked_in,
  late: 'متأخر',
  came: 'حضر',
  completed: APPOINTMENT_STATUS_BADGE_LABELS.completed,
  missed: APPOINTMENT_STATUS_BADGE_LABELS.no_show,
};

const STATES: Readonly<Record<string, VisitState>> = {
  checked_in: 'came',
  completed: 'completed',
  no_show: 'missed',
};

/** Null for a cancelled appointment, and while nothing but the time is known. */
export const visitStateOf = (meta: CalendarItemMeta, now: Date, areArrivalsNoted: boolean): VisitState | null => {
  if (!isAppointment(meta) || isCancelled(meta) || !meta.starts_at) return null;
  const { starts_at, ends_at = null, status = null } = meta;
  const stage = stageOf({ starts_at, ends_at, status }, now, areArrivalsNoted);
  return stage === 'waiting' || stage === 'late' ? stage : (STATES[status ?? ''] ?? null);
};

/** The same for the blocks among the hours of a day: there, who is marked as waiting stays so until the day ends. */
export const placedVisitStateOf: typeof visitStateOf = (meta, now, areArrivalsNoted) => {
  const state = visitStateOf(meta, now, areArrivalsNoted);
  if (state !== 'came' || !isAppointment(meta)) return state;
  return isStatusBadgeVisible(meta.status, { starts_at: meta.starts_at ?? '' }, now) ? 'waiting' : 'came';
};

/** Whether the visit is finished, and needs no more attention. */
export const isOver = (state: VisitState | null) => state === 'came' || state === 'completed';
