import type { AppointmentStatus } from '#/records/appointments/appointmentStatus';

type Common = {
  id: string;
  /** The day under which the item is listed, as in "2026-12-24". */
  day: string;
  /** Sorts by day, and within a day all-day items first, then by time. */
  sortKey: string;
};

export type AppointmentItem = Common & {
  kind: 'appointment';
  startsAt: string;
  endsAt: string;
  firstName: string | null;
  lastName: string | null;
  treatmentTypeId: string | null;
  treatmentTypeName: string | null;
  chairName: string | null;
  chairHexColor: string | null;
  doctorFirstName: string | null;
  doctorLastName: string | null;
  status: AppointmentStatus;
};

export type TaskItem = Common & {
  kind: 'task';
  description: string;
  isAllDay: boolean;
  dueAt: string;
  isCompleted: boolean;
  assigneeFirstName: string | null;
  assigneeLastName: string | null;
};

export type WidgetItem = AppointmentItem | TaskItem;
