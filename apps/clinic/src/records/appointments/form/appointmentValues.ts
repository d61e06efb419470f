import type { PlainDate, PlainTime } from '../../../utils/plainDates';

/** An appointment as its form holds it. */
export type AppointmentFormValues = {
  /** Absent while it is a new one. */
  id?: string;
  patient_profile_id?: string | null;
  treatment_id?: string | null;
  starts_at_date?: PlainDate | null;
  starts_at_time?: PlainTime | null;
  duration_hours?: number | null;
  duration_minutes?: number | null;
  notes?: string | null;
  /** The doctor's membership. */
  assigned_organization_member_id?: string | null;
  assigned_chair_id?: string | null;
  canceled_at?: string | null;
};
