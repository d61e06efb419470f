import { ALL_DAY_CHIP_HEIGHT } from '#/components/calendar/cells/gridLook';
import type { DayTimeSpan } from '#/components/calendar/dayTime';
import type { ToothId } from '#/records/teeth/toothIds';

type Text = string | null;

/** An appointment as a block draws it: what is left out is not shown. */
export type AppointmentItemMeta = {
  type?: 'appointment';
  id?: Text;
  patient_profile_id?: Text;
  treatment_id?: Text;
  starts_at?: Text;
  ends_at?: Text;
  notes?: Text;
  status?: Text;
  canceled_at?: Text;
  assigned_organization_member_id?: Text;
  assigned_doctor_user_id?: Text;
  assigned_doctor_name?: Text;
  treatment_assigned_organization_member_id?: Text;
  assigned_chair_id?: Text;
  /** The colour of the chair. */
  color?: Text;
  created_at?: Text;
  updated_at?: Text;
  treatment_type_step_id?: Text;
  /** Left out where all appointments are one patient's. */
  patient_profile?: {
    id?: Text;
    first_name?: Text;
    last_name?: Text;
    archived_at?: Text;
    /** Tells the patient from others of the same name. */
    number?: Text;
  };
  treatment?: { id: Text; tooth_ids?: readonly ToothId[] };
  treatment_type?: { id: Text; name: Text };
};

export type TaskItemMeta = {
  type: 'task';
  id: string;
  description: Text;
  notes: Text;
  completed_at: Text;
  due_at: Text;
  /** The day of a task that is due all day, the same in every zone. */
  due_date: Text;
  due_is_all_day: boolean;
  assigned_organization_member_id: Text;
  assigned_doctor_user_id: Text;
  color: string;
};

/** Time without appointments. */
export type BlockedItemMeta = {
  type: 'member-blocked';
  id: string;
  /** Null while the whole clinic is closed. */
  assigned_organization_member_id: Text;
  assigned_doctor_user_id: Text;
  assignee_name: Text;
  starts_at: Text;
  ends_at: Text;
  /** The first of its whole days, the same in every zone. */
  start_date: Text;
  reason: Text;
  is_all_day: boolean;
  color: string;
};

/** An event of a linked calendar, as the server sends it. */
export type RemoteEventItemMeta = {
  type: 'calendar-event-remote';
  id: Text;
  user_id: Text;
  user_external_calendar_id: Text;
  title: Text;
  status: Text;
  is_all_day: boolean;
  color?: Text;
};

/** An event as the device's own calendars hold it. */
export type DeviceCalendarEvent = {
  id: string;
  calendarId: string;
  title: Text;
  notes: Text;
  startDate: Date;
  endDate: Date;
  allDay: boolean;
  /** The colour of its calendar. */
  color: Text;
};

export type LocalEventItemMeta = {
  type: 'calendar-event-local';
  title: Text;
  notes: Text;
  calendarId: string;
  color: Text;
  is_all_day: boolean;
  localEvent: DeviceCalendarEvent;
};

/** An event that came both from the server and from the device's own calendars. */
type HybridEventItemMeta = {
  type: 'calendar-event-hybrid';
  color: Text;
  local: LocalEventItemMeta;
  remote: RemoteEventItemMeta;
};

export type ExternalEventItemMeta = RemoteEventItemMeta | LocalEventItemMeta | HybridEventItemMeta;

/** What the clinic's calendar shows. */
export type CalendarItemMeta = AppointmentItemMeta | TaskItemMeta | BlockedItemMeta | ExternalEventItemMeta;

export type AppointmentItemSpan = DayTimeSpan<AppointmentItemMeta>;
export type CalendarItemSpan = DayTimeSpan<CalendarItemMeta>;

export const TASK_BLOCK_COLOR = '#3b82f6';
export const BLOCKED_BLOCK_COLOR = '#ef4444';
/** The height of a task in a day's column, and of every chip above the columns. */
export const TASK_BLOCK_MIN_HEIGHT = ALL_DAY_CHIP_HEIGHT;

export const BLOCKED_BLOCK_LABEL = 'فترة بلا مواعيد';
export const ORG_WIDE_CLOSURE_LABEL = 'العيادة مغلقة';
export const EXTERNAL_EVENT_LABEL = 'حدث خارجي';

/** Replaces the name of a patient whom the member may not see. */
export const HIDDEN_PATIENT_LABEL = 'مريض لا تملك صلاحية عرضه';

/** A key that an item keeps when it is loaded again. Null for events that only this device's calendars hold. */
export const calendarItemKey = (meta: CalendarItemMeta | null | undefined): string | null => {
  if (!meta) return null;
  switch (meta.type) {
    case 'task':
      return `task-${meta.id}`;
    case 'member-blocked':
      return `blocked-${meta.id}`;
    case 'calendar-event-remote':
      return meta.id && `remote-${meta.id}`;
    case 'calendar-event-hybrid':
      return calendarItemKey(meta.remote);
    case 'calendar-event-local':
      return null;
    default:
      return meta.id ?? null;
  }
};

export const isAppointment = (meta: CalendarItemMeta): meta is AppointmentItemMeta =>
  !meta.type || meta.type === 'appointment';

export const isExternalEvent = (meta: CalendarItemMeta): meta is ExternalEventItemMeta =>
  Boolean(meta.type?.startsWith('calendar-event'));

export const isCancelled = ({ canceled_at, status }: Pick<AppointmentItemMeta, 'canceled_at' | 'status'>) =>
  Boolean(canceled_at) || status === 'cancelled';

export const isDoneOrCancelled = (meta: CalendarItemMeta) =>
  meta.type === 'task' ? Boolean(meta.completed_at) : isAppointment(meta) && isCancelled(meta);

/** Whether it is an appointment that is neither cancelled nor over. */
export const isStillToCome = (meta: CalendarItemMeta) =>
  isAppointment(meta) && !isCancelled(meta) && Date.parse(meta.ends_at ?? '') > Date.now();

/** The user whose face stands on the item's block. */
export const ownerIdOf = (meta: CalendarItemMeta): string | null | undefined => {
  switch (meta.type) {
    case 'calendar-event-remote':
      return meta.user_id;
    case 'calendar-event-hybrid':
      return meta.remote.user_id;
    case 'calendar-event-local':
    case 'member-blocked':
      return null;
    default:
      return meta.assigned_doctor_user_id;
  }
};

/**
 * What a task's checkbox gets. Callers hand that component in, since it lies in `tasks`, which builds on this folder.
 */
export type TaskToggleProps = {
  taskId: string;
  /** What there is to do. */
  name: string;
  assignedMemberId: string | null;
  completedAt: string | null;
  color: string;
};
