import type { DayTimeSpan } from '../../../components/calendar/dayTime';
import type { ToothId } from '../../teeth/toothIds';

type Text = string | null;

/** An appointment as a block draws it: what is left out is not shown. */
export type CalendarItemMeta = {
  type?: 'appointment';
  id?: Text;
  starts_at?: Text;
  ends_at?: Text;
  notes?: Text;
  status?: Text;
  canceled_at?: Text;
  assigned_doctor_user_id?: Text;
  assigned_doctor_name?: Text;
  /** The chair's. */
  color?: Text;
  /** Left out where all appointments are one patient's. */
  patient_profile?: { first_name?: Text; last_name?: Text; archived_at?: Text };
  treatment?: { id: Text; tooth_ids?: readonly ToothId[] };
  treatment_type?: { id: Text; name: Text };
};

export type CalendarItemSpan = DayTimeSpan<CalendarItemMeta>;

/** Stands for a name that the member may not know. */
export const HIDDEN_PATIENT_LABEL = 'مريض لا تملك صلاحية عرضه';

/** Finds an item again, also after it was loaded anew. */
export const calendarItemKey = (meta: CalendarItemMeta | null | undefined): string | null => meta?.id ?? null;

export const isCancelled = ({ canceled_at, status }: Pick<CalendarItemMeta, 'canceled_at' | 'status'>) =>
  Boolean(canceled_at) || status === 'cancelled';
