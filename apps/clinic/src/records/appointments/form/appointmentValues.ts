import { MINUTE_MS } from '@quorvelane/domain/durations';
import type { StoredRow } from '@quorvelane/domain/tables';
import { changesSince } from '#/components/forms/changesSince';
import {
  type ColumnValues,
  type Complete,
  type EditedColumns,
  type StoredValues,
  storedColumns,
} from '#/library/data/storedColumns';
import {
  dateAtCurrentLocalTimeToPlainDate,
  isoToPlainTime,
  type PlainDate,
  type PlainDateTime,
  type PlainTime,
  plainDateTimeToISO,
  Temporal,
} from '#/utils/plainDates';
import { storedText } from '#/utils/storedText';

/** The columns that the form edits, except those of the time. */
export const APPOINTMENT_COLUMNS = {
  patient_profile_id: storedText,
  treatment_id: storedText,
  notes: storedText,
  /** The doctor's membership. */
  assigned_organization_member_id: storedText,
  assigned_chair_id: storedText,
  canceled_at: storedText,
} satisfies EditedColumns<'patient_appointments'>;

/** An appointment as its form holds it. */
export type AppointmentFormValues = ColumnValues<typeof APPOINTMENT_COLUMNS> & {
  /** Absent for a new appointment. */
  id?: string;
  starts_at_date?: PlainDate | null;
  starts_at_time?: PlainTime | null;
  duration_hours?: number | null;
  duration_minutes?: number | null;
};

/** An appointment as it is stored, but for what its writer adds. */
export type AppointmentValues = StoredValues<typeof APPOINTMENT_COLUMNS> &
  Pick<StoredRow<'patient_appointments'>, 'treatment_type_step_id' | 'starts_at' | 'ends_at' | 'status'>;

const HOUR_MINUTES = 60;

export const composeStartParts = (
  date: PlainDate | null | undefined,
  time: PlainTime | null | undefined,
): PlainDateTime | null =>
  // While the typed text is no valid date or time, the field holds that text.
  date instanceof Temporal.PlainDate && time instanceof Temporal.PlainTime ? date.toPlainDateTime(time) : null;

export const startPartsToISO = (
  date: PlainDate | null | undefined,
  time: PlainTime | null | undefined,
): string | null => {
  const start = composeStartParts(date, time);
  return start && plainDateTimeToISO(start);
};

/** Erased hours are null, and none; only a form that never had any means one. */
export const minutesOf = ({ duration_hours = 1, duration_minutes }: AppointmentFormValues): number =>
  (duration_hours ?? 0) * HOUR_MINUTES + (duration_minutes ?? 0) || HOUR_MINUTES;

export const formValuesToAppointment = (values: AppointmentFormValues): AppointmentValues => {
  const start = startPartsToISO(values.starts_at_date, values.starts_at_time);
  const startsAt = start ?? new Date().toISOString();
  const minutes = start ? minutesOf(values) : HOUR_MINUTES;
  return {
    ...storedColumns(APPOINTMENT_COLUMNS, values),
    treatment_type_step_id: null,
    starts_at: startsAt,
    ends_at: new Date(Date.parse(startsAt) + minutes * MINUTE_MS).toISOString(),
    status: values.canceled_at ? 'cancelled' : 'scheduled',
  };
};

/** The columns that an edit writes. All others keep what colleagues have stored meanwhile. */
export const appointmentChanges = (
  opened: AppointmentFormValues,
  values: AppointmentFormValues,
): Partial<AppointmentValues> =>
  changesSince(formValuesToAppointment(opened), formValuesToAppointment(values), [
    ['treatment_id', 'treatment_type_step_id'],
    ['starts_at', 'ends_at'],
  ]);

/** Takes a stored appointment, or what is known of a new one, such as a time that was picked in a calendar. */
export const appointmentToFormValues = ({
  id,
  starts_at,
  ends_at,
  patient_profile_id,
  treatment_id,
  notes,
  assigned_organization_member_id,
  assigned_chair_id,
  canceled_at,
}: Partial<StoredRow<'patient_appointments'>>): Complete<AppointmentFormValues> => {
  const minutes =
    starts_at && ends_at ? Math.round((Date.parse(ends_at) - Date.parse(starts_at)) / MINUTE_MS) : HOUR_MINUTES;
  return {
    id,
    patient_profile_id,
    treatment_id,
    starts_at_date: dateAtCurrentLocalTimeToPlainDate(starts_at),
    starts_at_time: isoToPlainTime(starts_at),
    duration_hours: Math.floor(minutes / HOUR_MINUTES),
    duration_minutes: minutes % HOUR_MINUTES,
    notes,
    assigned_organization_member_id,
    assigned_chair_id,
    canceled_at,
  };
};
