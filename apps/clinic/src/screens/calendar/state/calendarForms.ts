import { observable } from '@legendapp/state';
import type { StoredRow } from '@quorvelane/domain/tables';
import { holdUntilOpen } from '#/components/layers/heldKeys';
import type { BlockedItemMeta, ExternalEventItemMeta } from '#/records/appointments/block/calendarItem';
import type { TaskFormRow } from '#/records/tasks/taskMetaToRow';
import { closedVisits$, hideClosedVisits } from '../closedVisits/closedVisits';

type Appointment = Partial<StoredRow<'patient_appointments'>>;
type Period = { startsAt: string; endsAt: string };

/** `memberId` is the doctor in whose lane the time of a new item was selected. */
type Lane = { memberId?: string };

type AppointmentForm = Lane & {
  isOpen: boolean;
  appointment: Appointment;
  /** Whether the user has chosen the length of a new appointment. */
  isDurationSet?: boolean;
};
type TaskForm = Lane & { isOpen: boolean; existingTask: TaskFormRow | null; dueAt: string | null; isAllDay: boolean };
type BlockedTimeForm = Lane & {
  isOpen: boolean;
  existing: BlockedItemMeta | null;
  prefill: Period | null;
  isAllDay: boolean;
};
/** `memberId` is the member whose hours are shown first; null for the clinic's. */
type HoursEditor = { isOpen: boolean; memberId: string | null };
export type ExternalEventInfo = Period & { isOpen: boolean; meta: ExternalEventItemMeta };

const NO_APPOINTMENT: AppointmentForm = { isOpen: false, appointment: {} };
const NO_TASK: TaskForm = { isOpen: false, existingTask: null, dueAt: null, isAllDay: false };
const NO_HOURS: HoursEditor = { isOpen: false, memberId: null };
const NO_BLOCKED_TIME: BlockedTimeForm = {
  isOpen: false,
  existing: null,
  prefill: null,
  isAllDay: false,
};

/** The form of a new or edited appointment. */
export const appointmentForm$ = observable<AppointmentForm>(NO_APPOINTMENT);
export const taskForm$ = observable<TaskForm>(NO_TASK);
export const blockedTimeForm$ = observable<BlockedTimeForm>(NO_BLOCKED_TIME);
/** The editor of the working hours. */
export const hoursEditor$ = observable<HoursEditor>(NO_HOURS);
/** The details of an external event, which can't be edited. */
export const externalEventInfo$ = observable<ExternalEventInfo | null>(null);

/**
 * Opens the form with the values of a new appointment, or with a stored one. Of that, only the id is kept, since
 * colleagues may change it meanwhile.
 */
export const openAppointmentForm = ({ id, ...known }: Appointment, isDurationSet?: boolean, memberId?: string) => {
  holdUntilOpen();
  appointmentForm$.set({ isOpen: true, appointment: id ? { id } : known, isDurationSet, memberId });
};

/** Opens the form of a task; null for a new one, which is due at `dueAt`, or with `isAllDay` on that day. */
export const openTaskForm = (
  existingTask: TaskFormRow | null,
  dueAt: string | null = null,
  isAllDay = false,
  memberId?: string,
) => {
  holdUntilOpen();
  taskForm$.set({ isOpen: true, existingTask, dueAt, isAllDay, memberId });
};

/** Opens the form of a blocked time; null for a new one. */
export const openBlockedTimeForm = (
  existing: BlockedItemMeta | null,
  prefill: Period | null = null,
  isAllDay = false,
  memberId?: string,
) => {
  holdUntilOpen();
  blockedTimeForm$.set({ isOpen: true, existing, prefill, isAllDay, memberId });
};

/** Whether any layer of `CalendarForms` is open. */
export const isFormOpen = () =>
  [appointmentForm$, taskForm$, blockedTimeForm$, externalEventInfo$, closedVisits$].some(
    (form$) => form$.get()?.isOpen,
  );

export const openHoursEditor = (memberId: string | null) => hoursEditor$.set({ isOpen: true, memberId });

export const openExternalEventInfo = (meta: ExternalEventItemMeta, startsAt: string, endsAt: string) =>
  externalEventInfo$.set({ isOpen: true, meta, startsAt, endsAt });

// Closing keeps the content, which stays visible while the layer fades out.
export const closeAppointmentForm = () => appointmentForm$.isOpen.set(false);
export const closeTaskForm = () => taskForm$.isOpen.set(false);
export const closeBlockedTimeForm = () => blockedTimeForm$.isOpen.set(false);
export const closeHoursEditor = () => hoursEditor$.isOpen.set(false);
export const closeExternalEventInfo = () => externalEventInfo$.set((info) => info && { ...info, isOpen: false });

/** Clears all forms when the clinic changes: their content belongs to one clinic. */
export const forgetCalendarForms = () => {
  appointmentForm$.set(NO_APPOINTMENT);
  taskForm$.set(NO_TASK);
  blockedTimeForm$.set(NO_BLOCKED_TIME);
  hoursEditor$.set(NO_HOURS);
  externalEventInfo$.set(null);
  hideClosedVisits();
};
