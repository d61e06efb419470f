import { type AppointmentStatus, getAppointmentStatusLabel } from '../../../records/appointments/appointmentStatus';
import {
  BLOCKED_BLOCK_LABEL,
  EXTERNAL_EVENT_LABEL,
  ORG_WIDE_CLOSURE_LABEL,
} from '../../../records/appointments/block/calendarItem';
import { getFullName } from '../../../utils/getFullName';
import type { CalendarSearchRow } from './CalendarSearchRow';

export type WhenTexts = { dateText: string; timeText: string };

export const COMPLETED_TASK_LABEL = 'مكتملة';

const written = (text: string | null) => text?.trim() || null;
const say = (...parts: (string | null | false)[]) => parts.filter(Boolean).join('، ');

const memberNameOf = ({ member_first_name, member_last_name }: CalendarSearchRow) =>
  written(getFullName({ first_name: member_first_name, last_name: member_last_name }));

export const appointmentSearchRowModel = (row: CalendarSearchRow, { dateText, timeText }: WhenTexts) => {
  const isCancelled = Boolean(row.canceled_at) || row.status === 'cancelled';
  const status = (isCancelled ? 'cancelled' : (row.status ?? 'scheduled')) as AppointmentStatus;
  const statusLabel = getAppointmentStatusLabel(status);
  const patientName = getFullName({ first_name: row.patient_first_name, last_name: row.patient_last_name });
  const treatmentTypeName = written(row.treatment_type_name);
  return {
    status,
    statusBadge: status === 'scheduled' ? null : status,
    statusLabel,
    patientName,
    isPatientArchived: Boolean(row.patient_archived_at),
    isCancelled,
    treatmentTypeName,
    doctorName: memberNameOf(row),
    notes: written(row.notes),
    treatmentNotes: written(row.treatment_notes),
    accessibilityLabel: say(`موعد ${patientName}`, dateText, timeText, treatmentTypeName, statusLabel),
  };
};

export const taskSearchRowModel = (row: CalendarSearchRow, { dateText, timeText }: WhenTexts) => {
  const title = written(row.title) ?? '';
  const isCompleted = Boolean(row.completed_at);
  const assigneeName = memberNameOf(row);
  return {
    title,
    isCompleted,
    assigneeName,
    notes: written(row.notes),
    accessibilityLabel: say(`مهمة ${title}`, dateText, timeText, assigneeName, isCompleted && COMPLETED_TASK_LABEL),
  };
};

export const blockedSearchRowModel = (row: CalendarSearchRow, { dateText, timeText }: WhenTexts) => {
  const isOrgWide = !row.assigned_organization_member_id;
  const memberName = isOrgWide ? null : memberNameOf(row);
  const reason = written(row.notes);
  const whose = isOrgWide ? ORG_WIDE_CLOSURE_LABEL : `${BLOCKED_BLOCK_LABEL} ${memberName ?? ''}`.trim();
  return {
    title: BLOCKED_BLOCK_LABEL,
    isOrgWide,
    memberName,
    reason,
    accessibilityLabel: say(whose, dateText, timeText, reason),
  };
};

export const eventSearchRowModel = (row: CalendarSearchRow, { dateText, timeText }: WhenTexts) => {
  const title = written(row.title) ?? EXTERNAL_EVENT_LABEL;
  const ownerName = memberNameOf(row);
  return { title, ownerName, accessibilityLabel: say(`حدث ${title}`, dateText, timeText, ownerName) };
};
