import type { CalendarItemKind } from '../items/calendarItemKinds';

type Text = string | null;

/** What a search in the calendar finds. */
export type CalendarSearchRow = {
  item_type: CalendarItemKind;
  /** As `calendarItemKey` gives it for the item. */
  key: string;
  starts_at: Text;
  ends_at: Text;
  is_all_day: number | null;
  /** Of what lasts whole days, and the day after the last. */
  start_date: Text;
  end_date: Text;
  /** Of a time without appointments, the reason. */
  notes: Text;
  /** The doctor, whoever has the task, the member who is away, or whose calendar it is. */
  member_first_name: Text;
  member_last_name: Text;
  member_user_id: Text;
  assigned_organization_member_id: Text;
  status: Text;
  canceled_at: Text;
  patient_first_name: Text;
  patient_last_name: Text;
  patient_archived_at: Text;
  patient_profile_id: Text;
  treatment_id: Text;
  treatment_type_id: Text;
  treatment_type_name: Text;
  treatment_notes: Text;
  assigned_chair_id: Text;
  chair_name: Text;
  chair_color: Text;
  /** Of a task or an event. */
  title: Text;
  completed_at: Text;
  calendar_id: Text;
  calendar_color: Text;
  /** Found only by the name of the doctor or the chair. */
  is_of_named: number;
};
