import { observable } from '@legendapp/state';
import type { StoredRow } from '@quorvelane/domain/tables';
import type { BlockedItemMeta, ExternalEventItemMeta } from '#/records/appointments/block/calendarItem';
import type { TaskFormRow } from '#/records/tasks/taskMetaToRow';

type Appointment = Partial<StoredRow<'patient_appointments'>>;
type Period = { startsAt: string; endsAt: string };

/** In whose lane the time was selected for what is new. */
type Lane = { memberId?: string };

type AppointmentForm = Lane & {
  isOpen: boolean;
  appointment: Appointment;
  /** Somebody has settled how long a new one takes. */
  isDurationSet?: boolean;
};
type TaskForm = Lane & { isOpen: boolean; existingTask: TaskFormRow | null; dueAt: string | null; isAllDay: boolean };
type BlockedTimeForm = Lane & {
  isOpen: boolean;
  existing: BlockedItemMeta | null;
  prefill: Period | null;
  isAllDay: boolean;
};
export type ExternalEventInfo = Period & { isOpen: boolean; meta: ExternalEventItemMeta };

const NO_APPOINTMENT: AppointmentForm = { isOpen: false, appointment: {} };
const NO_TASK: TaskForm = { isOpen: false, existingTask: null, dueAt: null, isAllDay: false };
const NO_BLOCKED_TIME: BlockedTimeForm = {
  isOpen: false,
  existing: null,
  prefill: null,
  isAllDay: false,
};

/** The form in which an appointment of the calendar is booked or edited. */
export const appointmentForm$ = observable<AppointmentForm>(NO_APPOINTMENT);
export const taskForm$ = observable<TaskForm>(NO_TASK);
export const blockedTimeForm$ = observable<BlockedTimeForm>(NO_BLOCKED_TIME);
/** Events of other calendars can only be looked at. */
export const externalEventInfo$ = observable<ExternalEventInfo | null>(null);

/** Takes what is known of a new appointment. A stored one is kept by its id: colleagues may change it meanwhile. */
export const openAppointmentForm = ({ id, ...known }: Appointment, isDurationSet?: boolean, memberId?: string) =>
  appointmentForm$.set({ isOpen: true, appointment: id ? { id } : known, isDurationSet, memberId });

/** With null, for a new task, which may be due at a time or on a day. */
export const openTaskForm = (
  existingTask: TaskFormRow | null,
  dueAt: string | null = null,
  isAllDay = false,
  memberId?: string,
) => taskForm$.set({ isOpen: true, existingTask, dueAt, isAllDay, memberId });

/** With null, for new time without appointments. */
export const openBlockedTimeForm = (
  existing: BlockedItemMeta | null,
  prefill: Period | null = null,
  isAllDay = false,
  memberId?: string,
) => blockedTimeForm$.set({ isOpen: true, existing, prefill, isAllDay, memberId });

export const openExternalEventInfo = (meta: ExternalEventItemMeta, startsAt: string, endsAt: string) =>
  externalEventInfo$.set({ isOpen: true, meta, startsAt, endsAt });

// What was open stays in sight while its layer leaves.
export const closeAppointmentForm = () => appointmentForm$.isOpen.set(false);
export const closeTaskForm = () => taskForm$.isOpen.set(false);
export const closeBlockedTimeForm = () => blockedTimeForm$.isOpen.set(false);
export const closeExternalEventInfo = () => externalEventInfo$.set((info) => info && { ...info, isOpen: false });

/** What they hold belongs to one clinic. */
export const forgetCalendarForms = () => {
  appointmentForm$.set(NO_APPOINTMENT);
  taskForm$.set(NO_TASK);
  blockedTimeForm$.set(NO_BLOCKED_TIME);
  externalEventInfo$.set(null);
};
