import { isSameDay } from 'date-fns';
import { type RawBuilder, sql } from 'kysely';

export const APPOINTMENT_STATUSES = ['scheduled', 'checked_in', 'completed', 'no_show', 'cancelled'] as const;
export type AppointmentStatus = (typeof APPOINTMENT_STATUSES)[number];

/** The statuses that people choose from a menu. `cancelled` is missing: cancelling is an action of its own. */
export const LIFECYCLE_STATUS_ORDER = ['scheduled', 'checked_in', 'completed', 'no_show'] as const;
export type LifecycleStatus = (typeof LIFECYCLE_STATUS_ORDER)[number];

export const APPOINTMENT_STATUS_LABELS: Readonly<Record<AppointmentStatus, string>> = {
  scheduled: 'مجدول',
  checked_in: 'في الانتظار',
  completed: 'منتهٍ',
  no_show: 'لم يحضر',
  cancelled: 'ملغى',
};

/** What blocks in the calendar say beside the patient's name. */
export const APPOINTMENT_STATUS_BADGE_LABELS = {
  checked_in: APPOINTMENT_STATUS_LABELS.checked_in,
  completed: APPOINTMENT_STATUS_LABELS.completed,
  no_show: APPOINTMENT_STATUS_LABELS.no_show,
} as const;

export const CANCEL_APPOINTMENT_LABEL = 'إلغاء الموعد';

/** A stored status; an appointment without one is scheduled. */
type StoredStatus = string | null | undefined;

export type AppointmentWindow = { starts_at: string; ends_at: string };

export const getAppointmentStatusLabel = (status: StoredStatus): string =>
  APPOINTMENT_STATUS_LABELS[status as AppointmentStatus] ?? APPOINTMENT_STATUS_LABELS.scheduled;

/** The status as SQL, for the appointments table under the given alias. */
export const normalizedStatusExpr = (alias: string): RawBuilder<AppointmentStatus> =>
  sql`COALESCE(${sql.ref(`${alias}.status`)}, 'scheduled')`;

export const isStatusFilterActive = (statuses: readonly string[] | null | undefined): boolean =>
  !!statuses && statuses.length < APPOINTMENT_STATUSES.length;

/** Whether the calendar shows the status beside the name. Whoever is marked as waiting does so for that day alone. */
export const isStatusBadgeVisible = (
  status: StoredStatus,
  { starts_at }: Pick<AppointmentWindow, 'starts_at'>,
  now: Date,
): boolean => (status === 'checked_in' ? isSameDay(starts_at, now) : status === 'completed' || status === 'no_show');

const isSelectable = (status: LifecycleStatus, { starts_at, ends_at }: AppointmentWindow, now: Date): boolean => {
  switch (status) {
    case 'scheduled':
      return true;
    case 'checked_in':
      return isSameDay(starts_at, now);
    case 'completed':
      return now >= new Date(starts_at);
    case 'no_show':
      return now >= new Date(ends_at);
  }
};

/** The statuses that can be true at `now`: nobody has missed an appointment that isn't over yet. */
export const getSelectableLifecycleStatuses = (window: AppointmentWindow, now: Date): LifecycleStatus[] =>
  LIFECYCLE_STATUS_ORDER.filter((status) => isSelectable(status, window, now));

/** The selectable statuses and the current one, which stays in the menu even if it could no longer be chosen. */
export const getLifecycleMenuStatuses = (
  window: AppointmentWindow,
  currentStatus: StoredStatus,
  now: Date,
): LifecycleStatus[] =>
  LIFECYCLE_STATUS_ORDER.filter((status) => status === currentStatus || isSelectable(status, window, now));

/** The status of an appointment that was moved: one that its new time contradicts becomes "scheduled". */
export const reconcileStatusForTimeChange = (
  status: AppointmentStatus,
  newWindow: AppointmentWindow,
  now: Date,
): AppointmentStatus => (status === 'cancelled' || isSelectable(status, newWindow, now) ? status : 'scheduled');
