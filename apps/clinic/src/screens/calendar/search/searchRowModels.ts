/*
 * Turns a raw search row into the texts and flags that a result shows, with one function for each
 * type of item. Each takes the row and its already formatted date and time, cleans the optional
 * texts, and composes one accessibility label from the parts that exist. `shortResultOf` builds on
 * these functions: it picks the one for the row's type and reduces its model to a title, a single
 * detail, a color and a muted state. Nothing here reads data or keeps state.
 */
import { type AppointmentStatus, getAppointmentStatusLabel } from '#/records/appointments/appointmentStatus';
import {
  BLOCKED_BLOCK_COLOR,
  BLOCKED_BLOCK_LABEL,
  EXTERNAL_EVENT_LABEL,
  ORG_WIDE_CLOSURE_LABEL,
  TASK_BLOCK_COLOR,
} from '#/records/appointments/block/calendarItem';
import { getFullName } from '#/utils/getFullName';
import type { CalendarSearchRow } from './CalendarSearchRow';

export type WhenTexts = { dateText: string; timeText: string };

export const COMPLETED_TASK_LABEL = 'مكتملة';

/**
 * Blank text counts as missing: both null and "  " become null, so callers can use `??` and
 * `filter(Boolean)` without checking for spaces.
 */
const written = (text: string | null) => text?.trim() || null;
/**
 * Leaves out null, false and empty parts before joining with the Arabic comma, so that a missing
 * detail leaves no doubled comma in what a screen reader says.
 */
const say = (...parts: (string | null | false)[]) => parts.filter(Boolean).join('، ');

const memberNameOf = ({ member_first_name, member_last_name }: CalendarSearchRow) =>
  written(getFullName({ first_name: member_first_name, last_name: member_last_name }));

export const appointmentSearchRowModel = (row: CalendarSearchRow, { dateText, timeText }: WhenTexts) => {
  // Either sign suffices: a row with `canceled_at` is cancelled even if its status still says
  // "scheduled".
  const isCancelled = Boolean(row.canceled_at) || row.status === 'cancelled';
  // A row without a status counts as scheduled, and therefore gets no badge below.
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
    accessibilityLabel: say(
      `موعد ${patientName}`,
      row.patient_number,
      dateText,
      timeText,
      treatmentTypeName,
      statusLabel,
    ),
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
  // A blocked period that is assigned to no member applies to the whole clinic. The member's name
  // is then not read at all.
  const isOrgWide = !row.assigned_organization_member_id;
  const memberName = isOrgWide ? null : memberNameOf(row);
  const reason = written(row.notes);
  // The trim removes the space that is left when the assigned member has no name.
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
  // Applies to a blank title too, since `written` has already turned it into null.
  const title = written(row.title) ?? EXTERNAL_EVENT_LABEL;
  const ownerName = memberNameOf(row);
  return { title, ownerName, accessibilityLabel: say(`حدث ${title}`, dateText, timeText, ownerName) };
};

type ShortResult = {
  title: string;
  detail: string | null;
  label: string;
  color: string | null;
  /**
   * Tells why a result is toned down. The branches below use `flag && 'reason'`, which yields
   * either the reason or false.
   */
  muted: 'completed' | 'cancelled' | false;
};

/** The details of a result that two lines have room for. `namelessLabel` stands in for a patient without a name. */
export const shortResultOf = (row: CalendarSearchRow, when: WhenTexts, namelessLabel: string): ShortResult => {
  switch (row.item_type) {
    case 'task': {
      const { title, assigneeName, isCompleted, accessibilityLabel } = taskSearchRowModel(row, when);
      const muted = isCompleted && 'completed';
      return { title, detail: assigneeName, label: accessibilityLabel, color: TASK_BLOCK_COLOR, muted };
    }
    case 'blocked': {
      const { title, isOrgWide, memberName, reason, accessibilityLabel } = blockedSearchRowModel(row, when);
      // The detail joins what exists: "Omar: travel" with both, "travel" with a reason only, and
      // null with neither.
      return {
        title: isOrgWide ? ORG_WIDE_CLOSURE_LABEL : title,
        detail: [memberName, reason].filter(Boolean).join(': ') || null,
        label: accessibilityLabel,
        color: BLOCKED_BLOCK_COLOR,
        muted: false,
      };
    }
    case 'event': {
      const { title, ownerName, accessibilityLabel } = eventSearchRowModel(row, when);
      return { title, detail: ownerName, label: accessibilityLabel, color: row.calendar_color, muted: false };
    }
    // Appointments are handled as the default, so a row with an unknown type would be shown as one
    // too.
    default: {
      const { patientName, treatmentTypeName, isCancelled, accessibilityLabel } = appointmentSearchRowModel(row, when);
      return {
        title: patientName || namelessLabel,
        detail: treatmentTypeName,
        label: accessibilityLabel,
        color: row.chair_color,
        muted: isCancelled && 'cancelled',
      };
    }
  }
};
