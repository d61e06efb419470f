import type { CalendarItemKind } from '../items/calendarItemKinds';

type Text = string | null;

/** A result of the calendar's search. */
export type CalendarSearchRow = {
  item_type: CalendarItemKind;
  /** The item's `calendarItemKey`. */
  key: string;
  starts_at: Text;
  ends_at: Text;
  is_all_day: number | null;
  /** The dates of an all-day item; `end_date` is the day after the last. */
  start_date: Text;
  end_date: Text;
  /** The notes; for a blocked time, its reason. */
  notes: Text;
  /** The doctor, the task's assignee, the absent member, or the owner of the external calendar. */
  member_first_name: Text;
  member_last_name: Text;
  member_user_id: Text;
  assigned_organization_member_id: Text;
  status: Text;
  canceled_at: Text;
  patient_first_name: Text;
  patient_last_name: Text;
  patient_number: Text;
  patient_archived_at: Text;
  patient_profile_id: Text;
  treatment_id: Text;
  treatment_type_id: Text;
  treatment_type_name: Text;
  treatment_notes: Text;
  assigned_chair_id: Text;
  chair_name: Text;
  chair_color: Text;
  /** The title of a task or an event. */
  title: Text;
  completed_at: Text;
  calendar_id: Text;
  calendar_color: Text;
  /** 1 if the item was found only by the name of its doctor or chair. */
  is_of_named: number;
  /** 1 if it is another patient's appointment than of those whose number or whole name was typed. */
  is_similar: number;
};
